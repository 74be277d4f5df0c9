#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Zephrun {

// Helpers for letter case, whitespace and number formatting in UTF-8 strings.
class StringExtensions {
public:
    // IsUpper returns true if there is no lower-case letter, IsLower if there is no upper-case letter.
    static bool IsUpper(std::string_view value);
    static bool IsLower(std::string_view value);

    // Covers all Unicode whitespace, including the ideographic space used in Chinese.
    static bool IsWhitespace(char32_t character);
    static bool IsBlank(std::string_view value) { return Trim(value).empty(); }
    static std::string RemoveWhitespace(std::string_view str);
    // Removes such whitespace from both ends only.
    static std::string_view Trim(std::string_view str);

    // Returns 0 for a blank string. Throws FormatError if the string is not a number.
    static float ToFloatInvariant(std::string_view value);

    // Formats the absolute value, padded with zeros to at least `digitCount` digits.
    static std::string Get0PlaceholderFormat(int32_t number, int32_t digitCount);
    // Returns `str` followed by a time such as "01:05". With `addNegativeSign`, the time gets a minus sign if
    // either number is negative.
    static std::string Format0PlaceholderTime(std::string_view str, int32_t minutes, int32_t seconds,
                                              bool addNegativeSign);
};

} // namespace Zephrun
