#pragma once

#include <string>
#include <string_view>

namespace platform {

// The configuration of a deployment: addresses, keys, pass phrases and the behaviour of the stand-ins. The
// key "save.passPhrase" refers to <save passPhrase="..."/> in the file.
class SettingsFile {
public:
    // Reads the file, which has all settings. If the environment variable ZEPHRUN_SETTINGS names a second
    // file, its values override, and the user is told about names that the first file does not have.
    // Throws a DataError if a file is missing or has another format.
    static void Load(const std::string& path);

    // Returns an empty string for a missing key. If a file is loaded, it should have the key, so the first
    // call also logs an error. Values are never logged.
    static std::string Get(std::string_view key);

    // Throws a DataError with the file and line of the setting. The message must not contain its value.
    [[noreturn]] static void Fail(std::string_view key, std::string_view message);

    // Overrides both files until the next Load.
    static void Override(std::string_view key, std::string_view value);
};

} // namespace platform
