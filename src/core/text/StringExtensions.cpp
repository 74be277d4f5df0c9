#include "core/text/StringExtensions.h"

#include "platform/Errors.h"
#include "platform/text/Format.h"
#include "platform/text/Parse.h"
#include "platform/text/Unicode.h"

#include <algorithm>
#include <cstdlib>

namespace Zephrun {

bool StringExtensions::IsUpper(std::string_view value) { return platform::ToUpper(value) == value; }
bool StringExtensions::IsLower(std::string_view value) { return platform::ToLower(value) == value; }

bool StringExtensions::IsWhitespace(char32_t character) {
    constexpr std::u32string_view others = U" \x85\xA0\u1680\u2028\u2029\u202F\u205F\u3000";
    return (character >= '\t' && character <= '\r') || (character >= 0x2000 && character <= 0x200A) ||
           others.find(character) != others.npos;
}

std::string StringExtensions::RemoveWhitespace(std::string_view str) {
    std::string kept;
    for (std::size_t at = 0; at < str.size();) {
        const std::size_t start = at;
        if (!IsWhitespace(platform::NextCodePoint(str, at))) kept.append(str, start, at - start);
    }
    return kept;
}

std::string_view StringExtensions::Trim(std::string_view str) {
    std::size_t first = str.size(), end = 0;
    for (std::size_t at = 0; at < str.size();) {
        const std::size_t start = at;
        if (IsWhitespace(platform::NextCodePoint(str, at))) continue;
        first = std::min(first, start);
        end = at;
    }
    return end == 0 ? std::string_view() : str.substr(first, end - first);
}

float StringExtensions::ToFloatInvariant(std::string_view value) {
    if (IsBlank(value)) return 0;
    const std::optional<float> number = platform::ParseNumber<float>(value);
    if (!number) throw platform::FormatError(platform::Format("\"{0}\" is not a number", value));
    return *number;
}

std::string StringExtensions::Get0PlaceholderFormat(int32_t number, int32_t digitCount) {
    return platform::ToText(std::abs(int64_t{number}), "D" + platform::ToText(digitCount));
}

std::string StringExtensions::Format0PlaceholderTime(std::string_view str, int32_t minutes, int32_t seconds,
                                                     bool addNegativeSign) {
    const bool isNegative = minutes < 0 || seconds < 0;
    return platform::Format("{0}{1}{2}:{3}", str, addNegativeSign && isNegative ? "-" : "",
                            Get0PlaceholderFormat(minutes, 2), Get0PlaceholderFormat(seconds, 2));
}

} // namespace Zephrun
