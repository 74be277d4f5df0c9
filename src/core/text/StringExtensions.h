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

    // Of every script: the wide blank of Chinese texts too.
    static bool IsWhitespace(char32_t character);
    static bool IsBlank(std::string_view value) { return RemoveWhitespace(value).empty(); }
    static std::string RemoveWhitespace(std::string_view str);

    // 0 for a blank text; a FormatError for one that is no number.
    static float ToFloatInvariant(std::string_view value);

    // At least so many digits, without a sign.
    static std::string Get0PlaceholderFormat(int32_t number, int32_t digitCount);
    // "01:05" behind a text, with a sign where one is wanted and one of the numbers is below zero.
    static std::string Format0PlaceholderTime(std::string_view str, int32_t minutes, int32_t seconds,
                                              bool addNegativeSign);
};

} // namespace Zephrun
