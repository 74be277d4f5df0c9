#include "core/text/StringExtensions.h"

#include "platform/text/Format.h"
#include "platform/text/Unicode.h"

#include <cstdlib>

namespace Zephrun {

bool StringExtensions::IsUpper(std::string_view value) { return platform::ToUpper(value) == value; }
bool StringExtensions::IsLower(std::string_view value) { return platform::ToLower(value) == value; }

std::string StringExtensions::RemoveWhitespace(std::string_view str) {
    std::string kept(str);
    std::erase_if(kept, [](char character) { return platform::Trim({&character, 1}).empty(); });
    return kept;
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
