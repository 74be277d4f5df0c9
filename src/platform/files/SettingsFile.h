#pragma once

#include <algorithm>
#include <optional>
#include <string>
#include <string_view>

namespace platform {

// A setting's key as a template argument.
template <std::size_t Size>
struct SettingKey {
    consteval SettingKey(const char (&text)[Size]) { std::ranges::copy(text, Text); }

    char Text[Size]{};
};

// The configuration of a deployment: addresses, keys, pass phrases and the behaviour of the stand-ins. The
// key "save.passPhrase" refers to <save passPhrase="..."/> in the file.
class SettingsFile {
public:
    // Reads the file. If the environment variable ZEPHRUN_SETTINGS names a second file, its values override.
    // Tells the user about names that no code reads.
    static void Load(const std::string& path);

    // For a missing key, returns an empty string and logs an error once. Values are never logged.
    template <SettingKey Key>
    static std::string Get() {
        return Get(s_known<Key>);
    }
    // Looks up an optional setting.
    template <SettingKey Key>
    static std::optional<std::string> Find() {
        return Find(s_known<Key>);
    }

    // Overrides both files until the next Load.
    static void Override(std::string_view key, std::string_view value);

private:
    static std::string Get(std::string_view key);
    static std::optional<std::string> Find(std::string_view key);
    static std::string_view AddKnown(std::string_view key);

    // Each key that the program reads anywhere is added before main starts.
    template <SettingKey Key>
    static inline const std::string_view s_known = AddKnown(Key.Text);
};

} // namespace platform
