/*
 * Converts colours between text, float channels and packed bytes, and blends them.
 */
#include "platform/drawing/Color.h"

#include "platform/data/StyleSheet.h"

#include <charconv>

namespace platform {

std::optional<Color> Color::Parse(std::string_view text) {
    // The length is checked first, so text[0] is not read from an empty text.
    if ((text.size() != 7 && text.size() != 9) || text[0] != '#') return std::nullopt;
    uint32_t value = 0;
    const char* end = text.data() + text.size();
    const auto [read, error] = std::from_chars(text.data() + 1, end, value, 16);
    // Parsing stops at the first character that is not a hex digit, so "#12G456" fails here.
    if (error != std::errc() || read != end) return std::nullopt;
    // For "#14213DC7", the shift leaves 0x14213D, and the low byte 0xC7 gives an opacity of 199 /
    // 255, about 0.78.
    return text.size() == 7 ? Rgb(value) : Rgb(value >> 8, (value & 255) / 255.0f);
}

bool FromText(std::string_view text, Color& color) {
    const std::optional<Color> parsed =
        text.starts_with('#') ? Color::Parse(text) : StyleSheet::Current()->FindColor(text);
    if (parsed) color = *parsed;
    return parsed.has_value();
}

uint32_t Color::ToBytes() const {
    const auto byte = [](float channel) {
        // Adding 0.5 rounds to the nearest byte: 0.5 becomes 128.
        return static_cast<uint32_t>(std::clamp(channel, 0.0f, 1.0f) * 255 + 0.5f);
    };
    return byte(R) | byte(G) << 8 | byte(B) << 16 | byte(A) << 24;
}

Color Lerp(const Color& from, const Color& to, float t) {
    const auto blend = [t](float a, float b) { return a + (b - a) * t; };
    return {blend(from.R, to.R), blend(from.G, to.G), blend(from.B, to.B), blend(from.A, to.A)};
}

} // namespace platform
