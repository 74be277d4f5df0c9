#include "core/geometry/VectorText.h"

#include "platform/text/Format.h"
#include "platform/text/Parse.h"

#include <algorithm>
#include <array>

namespace Zephrun {

std::string ToVectorText(std::span<const float> parts, int numDecimalPlaces) {
    const std::string format = "F" + platform::ToText(numDecimalPlaces);
    std::string text;
    for (const float part : parts)
        text.append(text.empty() ? "(" : ", ").append(platform::ToText(part, format));
    return text + ")";
}

bool ParseVectorText(std::string_view text, std::span<float> parts) {
    if (!text.starts_with('(') || !text.ends_with(')')) return false;
    if (std::ranges::count(text, ',') + 1 != std::ssize(parts)) return false;
    std::array<float, 4> read{};
    for (std::size_t i = 0; i < parts.size(); ++i) {
        text.remove_prefix(1); // skip the parenthesis or comma
        const std::size_t end = text.find_first_of(",)");
        const std::optional<float> number = platform::ParseNumber<float>(text.substr(0, end));
        if (!number) return false;
        read[i] = *number;
        text.remove_prefix(end);
    }
    if (text != ")") return false;
    std::ranges::copy_n(read.begin(), std::ssize(parts), parts.begin());
    return true;
}

} // namespace Zephrun
