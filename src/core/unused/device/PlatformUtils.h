#pragma once

#include "platform/device/Device.h"

namespace Zephrun {

// Identifies the platform and the application's package.
class PlatformUtils {
public:
    static std::string_view GetActivePlatformIdentifier() { return "android"; }
    static std::string_view GetActivePlatformBundleId() { return platform::Device::PackageId(); }
};

} // namespace Zephrun
