#pragma once

#include <string_view>

namespace platform {

// How much the picture may cost: "MobileHi", "MobileMed" or "MobileLo".
class Quality {
public:
    static std::string_view Level();
    static void SetLevel(std::string_view name); // an unknown name changes nothing
    // How many of the finest levels of detail are left out: 0, unless the setting "device.detailLimit" says
    // more.
    static int DetailLimit();
    // Samples a pixel that smooth the edges.
    static int MsaaSamples();
};

} // namespace platform
