#pragma once

#include "platform/device/Device.h"

namespace Zephrun {

// Identifies the platform and the application's package, and clears its cache.
class PlatformUtils {
public:
    static std::string_view GetActivePlatformIdentifier() { return "android"; }
    static std::string_view GetActivePlatformBundleId() { return platform::Device::PackageId(); }

    // Deletes the files in the temporary folder. With an expiration, keeps those that were written during the
    // last `expiration` seconds. Returns false if a file could not be deleted.
    static bool ClearCache(int32_t expiration = 0);
};

} // namespace Zephrun
