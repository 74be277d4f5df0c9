#pragma once

#include <array>
#include <concepts>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <variant>

namespace platform {

// The thousands separator and the decimal separator of a language.
struct NumberSeparators {
    std::string Group = ",";
    std::string Decimal = ".";
};
// `read` returns those of the player's language. It is called when the first number needs them, and they then
// last as long as the engine.
void SetNumberSeparators(NumberSeparators (*read)());
// To pass to the functions below, which fill it when they need it. It lasts as long as the engine.
const NumberSeparators& PlayerNumberSeparators();

// One argument of Format or ToText, created by implicit conversion. It does not copy strings.
class FormatArgument {
public:
    using Value =
        std::variant<std::string_view, bool, char, int32_t, int64_t, uint32_t, uint64_t, float, double>;

    FormatArgument(std::string_view text) : m_value(text) {}
    FormatArgument(const std::string& text) : m_value(std::string_view(text)) {}
    FormatArgument(const char* text) : m_value(std::string_view(text ? text : "")) {}
    FormatArgument(const void*) = delete; // other pointers would convert to bool
    FormatArgument(bool value) : m_value(value) {}
    FormatArgument(char value) : m_value(value) {}
    FormatArgument(float value) : m_value(value) {}
    FormatArgument(double value) : m_value(value) {}
    template <std::signed_integral T>
    FormatArgument(T value) : m_value(std::conditional_t<sizeof(T) <= 4, int32_t, int64_t>(value)) {}
    template <std::unsigned_integral T>
    FormatArgument(T value) : m_value(std::conditional_t<sizeof(T) <= 4, uint32_t, uint64_t>(value)) {}

    const Value& Get() const { return m_value; }

private:
    Value m_value;
};

// All values that players see or files store are formatted here, with US English rules on every device. Only
// the formats that group digits use the separators of the player's language, so no file or peer can depend on
// them. Pass `separators` to use them in every format: with PlayerNumberSeparators(), "F1" gives a German
// player 2,5.
//
// A placeholder is {index}, {index,width} (a negative width aligns left) or {index:format}, with the formats
// of ToText. "{{" and "}}" are literal braces. Format strings may come from a server, so this never throws: a
// placeholder that is malformed or has no argument is copied unchanged.
void AppendFormat(std::string& text, std::string_view format, std::span<const FormatArgument> arguments,
                  const NumberSeparators* separators = nullptr);

template <class... Arguments>
std::string Format(const NumberSeparators* separators, std::string_view format,
                   const Arguments&... arguments) {
    std::string text;
    const std::array<FormatArgument, sizeof...(Arguments)> list{FormatArgument(arguments)...};
    AppendFormat(text, format, list, separators);
    return text;
}
template <class... Arguments>
std::string Format(std::string_view format, const Arguments&... arguments) {
    return Format(static_cast<const NumberSeparators*>(nullptr), format, arguments...);
}

// Number formats, in either letter case:
//   none or "G"  7 significant digits of a float, 15 of a double; "1E-05" and "1E+07" where that is shorter
//   "R"          the shortest string that parses back to the same value
//   "D2"         integers with at least 2 digits
//   "F1"         1 decimal; halves round away from zero
//   "n2"         the same with grouped digits, for the player
//   ","          as without a format, but with grouped digits, for the player: 24,645 and 1,234.5
//   "X8"         integers, hexadecimal; a lower-case x gives lower-case digits
//   "00.0"       at least 2 digits before the point and 1 decimal; "0" and "00" have none
// A format that does not apply to the value is ignored. A bool is "True" or "False".
std::string ToText(const FormatArgument& value, std::string_view format = {},
                   const NumberSeparators* separators = nullptr);

// For strings that change every frame: writes into the caller's buffer without allocating.
using DigitBuffer = std::array<char, 24>;
std::string_view ToDigits(int64_t value, DigitBuffer& buffer);

} // namespace platform
