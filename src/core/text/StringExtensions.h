#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Zephrun {

class StringExtensions {
public:
    // True when no letter is small, or none a capital.
    static bool IsUpper(std::string_view value);
    static bool IsLower(std::string_view value);
    static std::string RemoveWhitespace(std::string_view str);

    // At least so many digits, without a sign.
    static std::string Get0PlaceholderFormat(int32_t number, int32_t digitCount);
    // "01:05" behind a text, with a sign where one is wanted and one of the numbers is below zero.
    static std::string Format0PlaceholderTime(std::string_view str, int32_t minutes, int32_t seconds,
                                              bool addNegativeSign);
};

} // namespace Zephrun
