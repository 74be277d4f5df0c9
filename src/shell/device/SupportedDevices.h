#pragma once

#include "core/systems/MonoSingleton.h"

#include <optional>

namespace Zephrun {

// Classifies the device into a performance tier, once per process. Data files refer to tiers by number.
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

    // The hardware properties that determine the tier.
    struct Hardware {
        std::string_view Model;
        std::int64_t Memory; // megabytes
        int GraphicsLevel;
        int Processors;
        std::string_view GraphicsApi;
    };

    static constexpr int StartOrder = -100; // many components read the tier when they start

    static Type getCurrentDeviceType();
    static Type DetectAndroidType(const Hardware& hardware);
    // Returns a fixed tier for models that the hardware figures would misclassify, otherwise nullopt.
    static std::optional<Type> DetectOverrideTypeForDevice(std::string_view model, std::int64_t memory);

private:
    static constexpr int32_t defaultCutOff = 300; // megabytes; also used while there is no instance

    int32_t m_androidUltraLowMemoryCutOff = defaultCutOff;
};

} // namespace Zephrun
