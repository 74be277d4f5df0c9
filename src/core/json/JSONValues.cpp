/*
 * Writes number and string nodes as JSON text and converts nodes to plain C++ values. The Encode
 * methods append to the caller's builder, so a whole tree can be written into one string.
 * ConvertTo finds the node's type with dynamic_cast, which yields null for a null node, so null
 * and mismatched nodes both end at the empty result.
 */
#include "core/json/JSONValues.h"

#include "core/Platform.h"
#include "platform/Errors.h"
#include "platform/json/JsonText.h"
#include "platform/text/Format.h"
#include "platform/text/Parse.h"

#include <cmath>

namespace Zephrun {

void JSONLong::Encode(std::string& builder) const {
    DigitBuffer digits;
    builder.append(ToDigits(Value(), digits));
}

void JSONDouble::Encode(std::string& builder) const {
    // JSON has no notation for infinity or NaN.
    if (!std::isfinite(Value())) {
        builder.append("null");
        return;
    }
    if (Value() < 0) builder.push_back('-');
    const double magnitude = std::abs(Value());
    // From 2^63 on, the cast to int64_t below would be out of range. Doubles of this size have no
    // fraction to lose.
    if (magnitude >= 0x1p63) {
        builder.append(ToText(magnitude, "F0"));
        return;
    }

    constexpr int64_t steps = 10'000;
    int64_t whole = static_cast<int64_t>(magnitude);
    // Rounding can fill the fraction up: 2.99996 gives 10000 steps, which carries over to 3.
    int64_t fraction = std::llround((magnitude - static_cast<double>(whole)) * steps);
    if (fraction == steps) {
        ++whole;
        fraction = 0;
    }
    DigitBuffer digits;
    builder.append(ToDigits(whole, digits));
    if (fraction == 0) return;
    builder.push_back('.');
    // For 1.05 the fraction is 500, so 10500 is written without its first digit as "0500". The
    // trailing zeros then go, leaving "1.05". The fraction is not zero here, so the trimming stops
    // before the point.
    builder.append(ToDigits(steps + fraction, digits).substr(1)); // keeps the fraction's leading zeros
    while (builder.back() == '0') builder.pop_back();
}

void JSONString::Encode(std::string& builder) const { AppendQuoted(builder, Value().value_or("null")); }

template <class T>
std::optional<T> ConvertTo(const IJsonObject* node) {
    if constexpr (std::is_same_v<T, std::string>) {
        if (const auto* text = dynamic_cast<const JSONString*>(node))
            return std::string(text->Value().value_or(""));
    } else if constexpr (std::is_same_v<T, bool>) {
        if (const auto* flag = dynamic_cast<const JSONBool*>(node)) return flag->Value();
        if (const auto* text = dynamic_cast<const JSONString*>(node)) {
            const std::string_view word = text->Value().value_or("");
            if (const std::optional<bool> flag = ParseBool(word)) return flag;
            throw FormatError(Format("The JSON string \"{0}\" is not \"true\" or \"false\"", word));
        }
    } else {
        if (const auto* number = dynamic_cast<const JSONLong*>(node)) return static_cast<T>(number->Value());
        if constexpr (std::is_floating_point_v<T>) {
            if (const auto* number = dynamic_cast<const JSONDouble*>(node))
                return static_cast<T>(number->Value());
        }
    }
    return {};
}
// The template is defined only in this source file, so other types for T would not link.
template std::optional<bool> ConvertTo(const IJsonObject*);
template std::optional<int32_t> ConvertTo(const IJsonObject*);
template std::optional<int64_t> ConvertTo(const IJsonObject*);
template std::optional<float> ConvertTo(const IJsonObject*);
template std::optional<double> ConvertTo(const IJsonObject*);
template std::optional<std::string> ConvertTo(const IJsonObject*);

} // namespace Zephrun
