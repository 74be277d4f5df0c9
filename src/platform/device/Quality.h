#pragma once

#include <string_view>

namespace platform {

// The graphics quality level: "MobileHi", "MobileMed" or "MobileLo".
class Quality {
public:
    static std::string_view Level();
    static void SetLevel(std::string_view name); // an unknown name is ignored
    // The number of highest levels of detail to skip, from the setting "device.detailLimit"; 0 by default.
    static int DetailLimit();
    // The number of samples per pixel for anti-aliasing.
    static int MsaaSamples();
};

} // namespace platform
