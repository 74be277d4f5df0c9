/*
 * Formats numbers, strings, characters and bools as text. AppendFormat copies literal text and
 * gives each placeholder to Fill, which parses it, has AppendValue write the argument and then
 * pads it; ToText goes straight to AppendValue. For a number, AppendValue parses the format into a
 * NumberStyle, chooses the separators and calls AppendNumber. Integers in plain, D and X formats
 * are written directly, while other finite numbers pass through Decimal, where digits are rounded
 * and grouped. The player's separators are engine state that ReadPlayerSeparators fills on first
 * use.
 */
#include "platform/text/Format.h"

#include "platform/objects/Engine.h"
#include "platform/text/Unicode.h"

#include <charconv>

namespace platform {
namespace {

// Format strings may come from a server, so limit the padding that a placeholder can request.
constexpr int MaxDecimals = 99;
constexpr int MaxWidth = 1000;

struct PlayerSeparators {
    NumberSeparators Known;
    NumberSeparators (*Read)() = nullptr; // null once they are known
};

void ReadPlayerSeparators() {
    if (!Engine::Exists()) return;
    auto& [known, read] = Engine::State<PlayerSeparators>();
    // The reader is cleared before it is called. If it formats a grouped number itself, that call
    // finds null and uses the current separators instead of recursing.
    if (const auto firstRead = std::exchange(read, nullptr)) known = firstRead();
}

// The defaults are the plain format, which AppendValue also uses in place of an invalid one. The 2
// decimals apply to "F" and "N" without a count. The separators are views, so the strings behind
// them must outlive the style.
struct NumberStyle {
    char Kind = 'G'; // as in ToText; '0' for patterns such as "00.0"
    bool LowerCase = false;
    int Digits = 1;   // minimum digits before the point
    int Decimals = 2; // exact digits after the point
    std::string_view GroupSeparator = {};
    std::string_view DecimalSeparator = ".";

    // Only a format that groups digits is for the player alone.
    void ChooseSeparators(const NumberSeparators* separators) {
        const bool groupsDigits = Kind == 'N' || Kind == ',';
        if (!separators && !groupsDigits) return;
        ReadPlayerSeparators(); // `separators` may point to them
        if (!separators) separators = &PlayerNumberSeparators();
        // Passing separators does not turn grouping on: "F1" takes only their decimal separator.
        if (groupsDigits) GroupSeparator = separators->Group;
        DecimalSeparator = separators->Decimal;
    }
};

// For "00.0" the point is at 2, which gives 2 digits and 1 decimal. Without a point, its position
// is the length of the format and the decimals are empty. The size limit bounds both counts.
std::optional<NumberStyle> ParseZeros(std::string_view format) {
    const std::size_t point = std::min(format.find('.'), format.size());
    const std::string_view decimals = format.substr(std::min(point + 1, format.size()));
    if (format.size() > MaxDecimals || decimals.find_first_not_of('0') != std::string_view::npos) return {};
    if (format.find_first_not_of('0') < point) return {};
    return NumberStyle{'0', false, static_cast<int>(point), static_cast<int>(decimals.size())};
}

std::optional<NumberStyle> ParseStyle(std::string_view format) {
    if (format.empty()) return NumberStyle();
    // Integers go to AppendFixed, which would write 24,645.00 with the default of 2 decimals.
    // Floating-point values go to AppendGeneral, which ignores this count.
    if (format == ",") return NumberStyle{.Kind = ',', .Decimals = 0};
    if (format[0] == '0') return ParseZeros(format);

    NumberStyle style;
    style.LowerCase = format[0] >= 'a';
    // Lower-case ASCII letters are 32 above their capitals. Other characters can be shifted too,
    // but the test for known kinds rejects what results.
    style.Kind = style.LowerCase ? static_cast<char>(format[0] - 32) : format[0];
    const bool takesCount = std::string_view("DXFN").find(style.Kind) != std::string_view::npos;
    if (!takesCount && style.Kind != 'G' && style.Kind != 'R') return {};
    if (format.size() == 1) return style;

    int count = 0;
    const auto [end, error] = std::from_chars(format.data() + 1, format.data() + format.size(), count);
    const bool whole = error == std::errc() && end == format.data() + format.size();
    // from_chars accepts a minus sign, so a negative count has to be ruled out here. "G5" is
    // rejected because G takes no count.
    if (!takesCount || !whole || count < 0 || count > MaxDecimals) return {};
    (style.Kind == 'D' || style.Kind == 'X' ? style.Digits : style.Decimals) = count;
    return style;
}

// The number 0.d1d2d3... x 10^Point. Zero has no digits.
struct Decimal {
    // Large enough for the 20 digits of the largest uint64_t and the 17 that the shortest form of
    // a double can need. 12.5 is stored as "125" with Point 2. Entries from Count on are not
    // initialized, so read them through At().
    std::array<char, 24> Digits;
    int Count = 0;
    int Point = 0;
    bool Negative = false;

    // Positions outside the stored digits read as zeros, which supplies the padding on both sides
    // of the number.
    char At(int index) const { return index >= 0 && index < Count ? Digits[index] : '0'; }

    void DropZeros() {
        while (Count > 0 && Digits[Count - 1] == '0') --Count;
    }

    // Rounds half away from zero.
    void KeepDigits(int kept) {
        if (kept >= Count) return;
        // `kept` is negative when even the first digit lies beyond the last place, as for 0.004
        // with 1 decimal. The result is then zero.
        const bool up = kept >= 0 && Digits[kept] >= '5';
        Count = std::max(kept, 0);
        while (up && Count > 0 && Digits[Count - 1] == '9') --Count;
        if (up && Count > 0) {
            ++Digits[Count - 1];
        } else if (up) {
            // Every kept digit was a 9, or none was kept. 9.96 with 1 decimal keeps "99", which
            // becomes "1" with Point 2, so 10.0.
            Digits[0] = '1';
            Count = 1;
            ++Point;
        }
        DropZeros();
    }
};

// Negates in unsigned arithmetic, because the lowest int64_t has no positive counterpart and
// -value would overflow.
uint64_t Magnitude(std::integral auto value) { return value < 0 ? 0 - static_cast<uint64_t>(value) : value; }

Decimal ToDecimal(std::integral auto value) {
    Decimal decimal;
    decimal.Negative = value < 0;
    const uint64_t magnitude = Magnitude(value);
    // to_chars would write a "0" here, but zero must have no digits.
    if (magnitude == 0) return decimal;
    char* const digits = decimal.Digits.data();
    decimal.Count = decimal.Point =
        std::to_chars(digits, digits + decimal.Digits.size(), magnitude).ptr - digits;
    return decimal;
}

template <std::floating_point T>
constexpr int SignificantDigits = std::is_same_v<T, float> ? 7 : 15;

// The value must be finite, because the loop below runs until it finds an 'e'. Limiting a double
// to 15 digits also hides its binary error before any rounding: 2.675 is stored slightly too low,
// yet becomes "2675" and gives 2.68 with "F2".
template <std::floating_point T>
Decimal ToDecimal(T value, bool shortest = false) {
    std::array<char, 40> text;
    char* const end = text.data() + text.size();
    constexpr auto form = std::chars_format::scientific;
    const auto result = shortest ? std::to_chars(text.data(), end, value, form)
                                 : std::to_chars(text.data(), end, value, form, SignificantDigits<T> - 1);
    Decimal decimal;
    const char* next = text.data();
    for (; *next != 'e'; ++next) {
        if (*next == '-') decimal.Negative = true;
        if (*next >= '0') decimal.Digits[decimal.Count++] = *next;
    }
    // from_chars does not accept a plus sign, so that is skipped along with the 'e'. A minus sign
    // is kept.
    next += next[1] == '+' ? 2 : 1;
    std::from_chars(next, result.ptr, decimal.Point);
    // Scientific form has one digit before the point and Decimal has none: 1.25e+03 becomes "125"
    // with Point 4.
    ++decimal.Point;
    decimal.DropZeros();
    return decimal;
}

void AppendDigits(std::string& text, uint64_t magnitude, int base, int minDigits) {
    DigitBuffer digits;
    char* const end = std::to_chars(digits.data(), digits.data() + digits.size(), magnitude, base).ptr;
    // The count is signed until it is limited to 0, since a negative one would turn into a huge
    // length.
    text.append(std::max<std::ptrdiff_t>(minDigits - (end - digits.data()), 0), '0');
    text.append(digits.data(), end);
}

void AppendIntegerPart(std::string& text, const Decimal& number, int minDigits,
                       std::string_view groupSeparator) {
    // Rounding to zero can leave any value in Point, so it counts only if there are digits.
    const int digits = std::max(number.Count > 0 ? number.Point : 0, minDigits);
    for (int left = digits; left > 0; --left) {
        text.push_back(number.At(number.Point - left));
        // `left` includes the digit just written. In 24645 the separator follows the 4 where
        // `left` is 4, which gives 24,645.
        if (left > 1 && left % 3 == 1) text.append(groupSeparator);
    }
}

void AppendFixed(std::string& text, Decimal number, const NumberStyle& style) {
    number.KeepDigits(number.Point + style.Decimals);
    // The sign is decided after rounding, so that -0.004 with 2 decimals gives 0.00 and not -0.00.
    if (number.Negative && number.Count > 0) text.push_back('-');
    AppendIntegerPart(text, number, style.Digits, style.GroupSeparator);
    if (style.Decimals > 0) text.append(style.DecimalSeparator);
    for (int i = 0; i < style.Decimals; ++i) text.push_back(number.At(number.Point + i));
}

void AppendScientific(std::string& text, const Decimal& number, std::string_view decimalSeparator) {
    text.push_back(number.At(0));
    if (number.Count > 1) text.append(decimalSeparator).append(&number.Digits[1], number.Count - 1);
    // Moving the point behind the first digit lowers the exponent by one: 0.00001 has Point -4 and
    // gives 1E-05.
    const int exponent = number.Point - 1;
    text.append(exponent < 0 ? "E-" : "E+");
    AppendDigits(text, std::abs(exponent), 10, 2);
}

template <std::floating_point T>
void AppendGeneral(std::string& text, T value, const NumberStyle& style) {
    const Decimal number = ToDecimal(value, style.Kind == 'R');
    if (number.Negative && number.Count > 0) text.push_back('-');
    // The "R" format can produce more digits than the usual limit. 1234567890123456 has 16 and is
    // still written out, because the limit grows to Count.
    const bool large = number.Point > std::max(SignificantDigits<T>, number.Count);
    if (number.Count > 0 && (large || number.Point < -3))
        return AppendScientific(text, number, style.DecimalSeparator);
    AppendIntegerPart(text, number, 1, style.GroupSeparator);
    if (number.Count <= number.Point || number.Count == 0) return;
    text.append(style.DecimalSeparator);
    // Starts at a negative index for numbers below 0.1, where At() supplies the zeros after the
    // point: 0.001 has Point -2.
    for (int i = number.Point; i < number.Count; ++i) text.push_back(number.At(i));
}

void AppendHexadecimal(std::string& text, std::integral auto value, const NumberStyle& style) {
    const std::size_t start = text.size();
    // Converts to the unsigned type of the same width, so a 32-bit -1 gives FFFFFFFF and not 16
    // digits.
    AppendDigits(text, static_cast<std::make_unsigned_t<decltype(value)>>(value), 16, style.Digits);
    if (style.LowerCase) return;
    for (char& digit : std::span(text).subspan(start)) {
        if (digit >= 'a') digit -= 'a' - 'A';
    }
}

void AppendNumber(std::string& text, std::integral auto value, const NumberStyle& style) {
    if (style.Kind == 'X') {
        AppendHexadecimal(text, value, style);
    } else if (style.Kind == 'G' || style.Kind == 'R' || style.Kind == 'D') {
        if (value < 0) text.push_back('-');
        // The sign is not counted as a digit: -5 with "D2" gives -05.
        AppendDigits(text, Magnitude(value), 10, style.Digits);
    } else {
        AppendFixed(text, ToDecimal(value), style);
    }
}

void AppendNumber(std::string& text, std::floating_point auto value, const NumberStyle& style) {
    // NaN and the infinities must be handled before ToDecimal, which needs digits and an exponent.
    if (std::isnan(value)) {
        text.append("NaN");
    } else if (std::isinf(value)) {
        text.append(value < 0 ? "-Infinity" : "Infinity");
    } else if (style.Kind == 'F' || style.Kind == 'N' || style.Kind == '0') {
        AppendFixed(text, ToDecimal(value), style);
    } else {
        AppendGeneral(text, value, style);
    }
}

void AppendValue(std::string& text, const FormatArgument& argument, std::string_view format,
                 const NumberSeparators* separators) {
    std::visit(
        [&](auto value) {
            using T = decltype(value);
            if constexpr (std::is_same_v<T, std::string_view>) {
                text.append(value);
            } else if constexpr (std::is_same_v<T, bool>) {
                text.append(value ? "True" : "False");
            } else if constexpr (std::is_same_v<T, char>) {
                text.push_back(value);
            } else {
                NumberStyle style = ParseStyle(format).value_or(NumberStyle());
                style.ChooseSeparators(separators);
                AppendNumber(text, value, style);
            }
        },
        argument.Get());
}

struct Placeholder {
    std::size_t Index = 0;
    int Width = 0;
    std::string_view Format;
};

std::optional<Placeholder> ParsePlaceholder(std::string_view inside) {
    Placeholder placeholder;
    const char* const end = inside.data() + inside.size();
    auto [next, error] = std::from_chars(inside.data(), end, placeholder.Index);
    // from_chars skips no spaces and takes no minus sign for an unsigned index, so "{ 0}" and
    // "{-1}" are invalid.
    if (error != std::errc()) return {};
    if (next != end && *next == ',') {
        const auto width = std::from_chars(next + 1, end, placeholder.Width);
        if (width.ec != std::errc() || placeholder.Width < -MaxWidth || placeholder.Width > MaxWidth)
            return {};
        next = width.ptr;
    }
    if (next == end) return placeholder;
    if (*next != ':') return {};
    placeholder.Format = std::string_view(next + 1, end);
    return placeholder;
}

// Appends the argument for the placeholder between the braces. Returns false if the placeholder is invalid.
bool Fill(std::string& text, std::string_view inside, std::span<const FormatArgument> arguments,
          const NumberSeparators* separators) {
    const std::optional<Placeholder> placeholder = ParsePlaceholder(inside);
    // Nothing has been appended yet, so the caller can still copy the placeholder as it stands.
    if (!placeholder || placeholder->Index >= arguments.size()) return false;
    const std::size_t start = text.size();
    AppendValue(text, arguments[placeholder->Index], placeholder->Format, separators);
    if (placeholder->Width == 0) return true;

    // The width counts UTF-16 units and not bytes, so an accented letter that takes two bytes in
    // UTF-8 can count as one.
    const auto units = static_cast<int>(CountUtf16Units(std::string_view(text).substr(start)));
    const int padding = std::max(std::abs(placeholder->Width) - units, 0);
    // For 42, a width of 5 puts three spaces in front and -5 puts them behind.
    text.insert(placeholder->Width > 0 ? start : text.size(), padding, ' ');
    return true;
}

} // namespace

void SetNumberSeparators(NumberSeparators (*read)()) { Engine::State<PlayerSeparators>().Read = read; }

const NumberSeparators& PlayerNumberSeparators() {
    static const NumberSeparators withoutEngine;
    // This does not trigger the read. The reference can show the defaults until ChooseSeparators
    // needs the separators, so pass it on instead of copying it.
    return Engine::Exists() ? Engine::State<PlayerSeparators>().Known : withoutEngine;
}

void AppendFormat(std::string& text, std::string_view format, std::span<const FormatArgument> arguments,
                  const NumberSeparators* separators) {
    while (!format.empty()) {
        const std::size_t brace = std::min(format.find_first_of("{}"), format.size());
        text.append(format.substr(0, brace));
        format.remove_prefix(brace);
        if (format.empty()) return;

        const std::size_t close = format.find('}');
        // Doubled braces are tested first, or "{{0}}" would be taken for a placeholder.
        if (format.size() > 1 && format[1] == format[0]) {
            text.push_back(format[0]);
            format.remove_prefix(2);
        } else if (format[0] == '{' && close != std::string_view::npos &&
                   Fill(text, format.substr(1, close - 1), arguments, separators)) {
            format.remove_prefix(close + 1);
        } else {
            // Copies only the brace. The following rounds copy the rest as ordinary text, so "{9}"
            // without such an argument comes out unchanged.
            text.push_back(format[0]);
            format.remove_prefix(1);
        }
    }
}

std::string ToText(const FormatArgument& value, std::string_view format, const NumberSeparators* separators) {
    std::string text;
    AppendValue(text, value, format, separators);
    return text;
}

// The result points into the buffer and lasts only until that is reused. An int64_t takes at most
// 20 characters, sign included.
std::string_view ToDigits(int64_t value, DigitBuffer& buffer) {
    return {buffer.data(), std::to_chars(buffer.data(), buffer.data() + buffer.size(), value).ptr};
}

} // namespace platform
