#include "platform/reflection/ValueType.h"

#include "platform/maths/Rotations.h"

#include <array>
#include <charconv>

namespace platform {

// Numbers stand apart by blanks or commas.
bool ParseFloats(std::string_view text, std::span<float> to) {
    constexpr std::string_view marks = " \t\r\n,";
    for (float& number : to) {
        const std::size_t first = text.find_first_not_of(marks);
        if (first == std::string_view::npos) return false;
        text.remove_prefix(first);
        const std::size_t end = std::min(text.find_first_of(marks), text.size());
        const std::optional<float> parsed = ParseNumber<float>(text.substr(0, end));
        if (!parsed) return false;
        number = *parsed;
        text.remove_prefix(end);
    }
    return text.find_first_not_of(marks) == std::string_view::npos;
}

bool ParseColour(std::string_view text, glm::vec4& to) {
    text = Trim(text);
    if (!text.starts_with('#')) return ParseFloats(text, {&to.x, 4});
    text.remove_prefix(1);
    if (text.size() != 6 && text.size() != 8) return false;
    std::array<float, 4> parts{0, 0, 0, 1};
    for (std::size_t i = 0; i < text.size() / 2; ++i) {
        unsigned value = 0;
        const char* start = text.data() + 2 * i;
        if (std::from_chars(start, start + 2, value, 16).ptr != start + 2) return false;
        parts[i] = static_cast<float>(value) / 255.0f;
    }
    to = {parts[0], parts[1], parts[2], parts[3]};
    return true;
}

bool ParseRotation(std::string_view text, glm::quat& to) {
    glm::vec3 degrees;
    if (!ParseFloats(text, {&degrees.x, 3})) return false;
    to = FromEuler(degrees);
    return true;
}

} // namespace platform
