#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace platform {

// Small values that belong to this device and not to the player's profile, such as "this hint was shown".
// They are written to the data folder at once, and are never sent anywhere.
class Preferences {
public:
    static int32_t GetInt(std::string_view key, int32_t fallback = 0);
    static void SetInt(std::string_view key, int32_t value);
    static std::string GetText(std::string_view key, std::string_view fallback = {});
    static void SetText(std::string_view key, std::string_view value);
    static bool Has(std::string_view key);
    static void Delete(std::string_view key);
    static void DeleteAll();
};

} // namespace platform
