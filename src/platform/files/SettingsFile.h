#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace platform {

// What a deployment decides: addresses, keys, pass phrases, the answers of those who stand in for a device.
// Key "save.passPhrase" is <save passPhrase="..."/> in the file.
class SettingsFile {
public:
    // Reads the file, and over it the user's own, which the environment may name as ZEPHRUN_SETTINGS.
    static void Load(const std::string& path);

    // Empty when the key is missing; the first time that is logged as an error. Values are never logged.
    static std::string Get(std::string_view key);
    // For what may be left out.
    static std::optional<std::string> Find(std::string_view key);

    // Stands above both files until the next Load.
    static void Override(std::string_view key, std::string_view value);
};

} // namespace platform
