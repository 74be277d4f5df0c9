#include "platform/reflection/ValueType.h"

#include "platform/drawing/Color.h"
#include "platform/maths/Rotations.h"

#include <array>

namespace platform {

// The numbers are separated by whitespace or commas. A number above a billion is a mistake, and code that
// counts with it would hang.
bool ParseFloats(std::string_view text, std::span<float> to) {
    constexpr std::string_view separators = " \t\r\n,";
    constexpr float largest = 1e9f;
    for (float& number : to) {
        const std::size_t first = text.find_first_not_of(separators);
        if (first == std::string_view::npos) return false;
        text.remove_prefix(first);
        const std::size_t end = std::min(text.find_first_of(separators), text.size());
        const std::optional<float> parsed = ParseNumber<float>(text.substr(0, end));
        if (!parsed || !(std::abs(*parsed) <= largest)) return false;
        number = *parsed;
        text.remove_prefix(end);
    }
    return text.find_first_not_of(separators) == std::string_view::npos;
}

bool ParseColor(std::string_view text, glm::vec4& to) {
    if (ParseFloats(text, {&to.x, 4})) return true;
    Color color;
    if (!FromText(Trim(text), color)) return false;
    to = color.ToVector();
    return true;
}

bool ParseRotation(std::string_view text, glm::quat& to) {
    glm::vec3 degrees;
    if (!ParseFloats(text, {&degrees.x, 3})) return false;
    to = FromEuler(degrees);
    return true;
}

} // namespace platform
