/*
 * Reads numbers, bools and separated tokens from text. ParseNumber trims the text, handles a plus
 * sign and passes the rest to the integer or floating-point parser, which must consume it all or
 * return nothing. TakeToken removes one token from the front of the caller's view but leaves its
 * quotes on, and Unquote takes them off.
 */
#include "platform/text/Parse.h"

#include "platform/text/Unicode.h"

#include <charconv>

namespace platform {
namespace {

bool StartsWithDigit(std::string_view text) { return !text.empty() && text[0] >= '0' && text[0] <= '9'; }

template <class T>
std::optional<T> ParseFloatingPoint(std::string_view text) {
    if (text == "NaN") return std::numeric_limits<T>::quiet_NaN();
    const bool negative = text.starts_with('-');
    const std::string_view magnitude = text.substr(negative ? 1 : 0);
    if (magnitude == "Infinity")
        return negative ? -std::numeric_limits<T>::infinity() : std::numeric_limits<T>::infinity();
    // std::from_chars would also accept "inf" and "nan(...)".
    if (!StartsWithDigit(magnitude.substr(magnitude.starts_with('.') ? 1 : 0))) return {};
    T value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // "1.5x" stops before the end, and a value out of range sets the error. Both return nothing.
    if (error != std::errc() || end != text.data() + text.size()) return {};
    return value;
}

template <class T>
std::optional<T> ParseInteger(std::string_view text) {
    // For unsigned types from_chars does not accept a minus sign, so "-1" fails instead of
    // wrapping.
    T value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size()) return {};
    return value;
}

} // namespace

template <class T>
std::optional<T> ParseNumber(std::string_view text) {
    text = Trim(text);
    if (text.starts_with('+')) {
        text.remove_prefix(1);
        // from_chars rejects a plus sign but accepts a minus, so "+-5" would otherwise give -5.
        if (text.starts_with('-')) return {};
    }
    if constexpr (std::is_floating_point_v<T>) {
        return ParseFloatingPoint<T>(text);
    } else {
        return ParseInteger<T>(text);
    }
}

// The template is defined in this file, so another type needs its own line here to link.
template std::optional<int32_t> ParseNumber(std::string_view);
template std::optional<int64_t> ParseNumber(std::string_view);
template std::optional<uint32_t> ParseNumber(std::string_view);
template std::optional<uint64_t> ParseNumber(std::string_view);
template std::optional<float> ParseNumber(std::string_view);
template std::optional<double> ParseNumber(std::string_view);

std::optional<bool> ParseBool(std::string_view text) {
    text = Trim(text);
    if (EqualsIgnoringCase(text, "True")) return true;
    if (EqualsIgnoringCase(text, "False")) return false;
    return {};
}

std::string_view TakeToken(std::string_view& text, char separator) {
    // Separators between quotes do not split: "'a,b',c" gives "'a,b'" and then "c". An unclosed
    // quote runs to the end.
    bool quoted = false;
    std::size_t end = 0;
    while (end < text.size() && (quoted || text[end] != separator)) quoted ^= text[end++] == '\'';
    const std::string_view part = Trim(text.substr(0, end));
    text.remove_prefix(std::min(end + 1, text.size()));
    return part;
}

std::string_view Unquote(std::string_view text) {
    // The size test keeps a single quote from counting as both ends.
    const bool quoted = text.size() >= 2 && text.front() == '\'' && text.back() == '\'';
    return quoted ? text.substr(1, text.size() - 2) : text;
}

} // namespace platform
