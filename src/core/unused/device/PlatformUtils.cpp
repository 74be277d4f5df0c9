#include "core/unused/device/PlatformUtils.h"

#include "platform/Errors.h"
#include "platform/files/Files.h"

#include <filesystem>

namespace Zephrun {

using platform::DateTime;
using platform::Files;

bool PlatformUtils::ClearCache(int32_t expiration) {
    const std::string folder = Files::TemporaryFolder();
    // The environment can set both folders to the same place, and then the saves are among these files.
    std::error_code error;
    if (std::filesystem::equivalent(folder, Files::DataFolder(), error) || error) return false;

    const DateTime now = DateTime::FromClock(std::chrono::system_clock::now());
    try {
        for (const std::string& name : Files::List(folder)) {
            const std::string path = folder + "/" + name;
            if (expiration > 0 && now - Files::LastWriteTime(path) < std::chrono::seconds(expiration))
                continue;
            Files::Delete(path);
        }
        return true;
    } catch (const platform::FileError&) {
        return false;
    }
}

} // namespace Zephrun
