#include "core/json/JSONValues.h"

#include "core/Platform.h"
#include "platform/text/Format.h"
#include "platform/text/Parse.h"
#include "platform/text/Unicode.h"

#include <cmath>

namespace Zephrun {

void JSONLong::Encode(std::string& builder) const {
    DigitBuffer digits;
    builder.append(ToDigits(Value, digits));
}

void JSONDouble::Encode(std::string& builder) const {
    if (!std::isfinite(Value)) {
        builder.append("null");
        return;
    }
    if (Value < 0) builder.push_back('-');
    const double magnitude = std::abs(Value);
    if (magnitude >= 0x1p63) {
        builder.append(ToText(magnitude, "F0"));
        return;
    }

    constexpr int64_t steps = 10'000;
    int64_t whole = static_cast<int64_t>(magnitude);
    int64_t fraction = std::llround((magnitude - static_cast<double>(whole)) * steps);
    if (fraction == steps) {
        ++whole;
        fraction = 0;
    }
    DigitBuffer digits;
    builder.append(ToDigits(whole, digits));
    if (fraction == 0) return;
    builder.push_back('.');
    builder.append(ToDigits(steps + fraction, digits).substr(1)); // with its leading zeros
    while (builder.back() == '0') builder.pop_back();
}

void JSONString::Append(std::string_view text, std::string& builder) {
    builder.push_back('"');
    std::size_t written = 0;
    for (std::size_t i = 0; i < text.size(); ++i) {
        const unsigned char character = text[i];
        if (character >= ' ' && character != '"' && character != '\\') continue;
        builder.append(text.substr(written, i - written));
        written = i + 1;
        constexpr std::string_view escaped = "\"\\\b\t\n\f\r";
        const std::size_t letter = escaped.find(text[i]);
        if (letter != escaped.npos)
            builder.append({'\\', "\"\\btnfr"[letter]});
        else
            builder.append(Format("\\u{0:x4}", static_cast<int32_t>(character)));
    }
    builder.append(text.substr(written)).push_back('"');
}

template <class T>
std::optional<T> ConvertTo(const IJsonObject* node) {
    if constexpr (std::is_same_v<T, std::string>) {
        if (const auto* text = dynamic_cast<const JSONString*>(node)) return text->Value;
    } else if constexpr (std::is_same_v<T, bool>) {
        if (const auto* flag = dynamic_cast<const JSONBool*>(node)) return flag->Value;
        if (const auto* text = dynamic_cast<const JSONString*>(node)) return ParseBool(Trim(text->Value));
    } else {
        if (const auto* number = dynamic_cast<const JSONLong*>(node)) return static_cast<T>(number->Value);
        if constexpr (std::is_floating_point_v<T>) {
            if (const auto* number = dynamic_cast<const JSONDouble*>(node))
                return static_cast<T>(number->Value);
        }
    }
    return {};
}
template std::optional<bool> ConvertTo(const IJsonObject*);
template std::optional<int32_t> ConvertTo(const IJsonObject*);
template std::optional<int64_t> ConvertTo(const IJsonObject*);
template std::optional<float> ConvertTo(const IJsonObject*);
template std::optional<double> ConvertTo(const IJsonObject*);
template std::optional<std::string> ConvertTo(const IJsonObject*);

} // namespace Zephrun
