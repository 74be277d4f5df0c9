#pragma once

#include <optional>
#include <string_view>

namespace platform {

// Reads what the formatter writes: digits, a sign, a point and an exponent where T has them. Blanks around
// the number are allowed; anything else, or a number that T cannot hold, gives none. T is int32_t, int64_t,
// uint32_t, uint64_t, float or double.
template <class T>
std::optional<T> ParseNumber(std::string_view text);

// "True" and "False" in any letter case.
std::optional<bool> ParseBool(std::string_view text);

// Cuts the part before the next mark off the text and returns it without blanks around it. Marks between
// apostrophes do not count.
std::string_view TakeToken(std::string_view& text, char separator);
std::string_view Unquote(std::string_view text);

} // namespace platform
