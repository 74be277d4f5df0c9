#pragma once

#include <optional>
#include <string_view>

namespace platform {

// Parses the output of ToText: a sign, digits and, for floating-point types, a point and an exponent.
// Surrounding whitespace is allowed. Returns nothing for other input or if the value is out of range. T is
// int32_t, int64_t, uint32_t, uint64_t, float or double.
template <class T>
std::optional<T> ParseNumber(std::string_view text);

// Parses "True" and "False", ignoring case.
std::optional<bool> ParseBool(std::string_view text);

// Consumes the text up to and including the next separator, and returns the trimmed token. Separators inside
// single quotes are ignored.
std::string_view TakeToken(std::string_view& text, char separator);
// Removes the surrounding single quotes, if there are any.
std::string_view Unquote(std::string_view text);

} // namespace platform
