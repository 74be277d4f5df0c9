#pragma once

#include "core/systems/MonoSingleton.h"

#include <optional>

namespace Zephrun {

// Sorts the device into a tier, once; data picks by the tier's number.
class SupportedDevices : public MonoSingleton<SupportedDevices> {
    REFLECTED
public:
    enum class Type : int32_t {
        iUnsupported = 0,
        iPhone4 = 1,
        iPad2 = 2,
        iPadMini1 = 3,
        iPhone4S = 4,
        iPad3 = 5,
        iPhone5 = 6,
        iPod5 = 7,
        iPad4 = 8,
        iPadAir = 9,
        iPadMini2 = 10,
        iPhone5S = 11,
        iPhone5C = 12,
        iPhone6 = 13,
        iPhone6Plus = 14,
        iFuture = 15,
        AndroidHi = 16,
        AndroidMid = 17,
        AndroidLo = 18,
        AndroidUltraLo = 19
    };

    // What the tier is read from.
    struct Hardware {
        std::string_view Model;
        std::int64_t Memory; // megabytes
        int GraphicsLevel;
        int Processors;
        std::string_view GraphicsApi;
    };

    static constexpr int StartOrder = -100; // much asks for the tier when it starts

    static Type getCurrentDeviceType();
    static Type DetectAndroidType(const Hardware& hardware);
    // For models that the figures would misjudge.
    static std::optional<Type> DetectOverrideTypeForDevice(std::string_view model, std::int64_t memory);

private:
    static constexpr int32_t usualCutOff = 300; // megabytes; also for who asks before there is an instance

    int32_t m_androidUltraLowMemoryCutOff = usualCutOff;
};

} // namespace Zephrun
