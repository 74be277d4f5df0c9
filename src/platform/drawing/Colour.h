#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include <glm/vec4.hpp>

namespace platform {

// Red, green, blue and opacity from 0 to 1, not premultiplied.
struct Colour {
    float R = 1;
    float G = 1;
    float B = 1;
    float A = 1;

    // 0xRRGGBB, as in the palette.
    static constexpr Colour Rgb(uint32_t rgb, float opacity = 1) {
        return {((rgb >> 16) & 255) / 255.0f, ((rgb >> 8) & 255) / 255.0f, (rgb & 255) / 255.0f, opacity};
    }
    static constexpr std::string_view ExpectedFormat = "a colour such as #FFD54A or #14213DC7";
    // "#RRGGBB" or "#RRGGBBAA".
    static std::optional<Colour> Parse(std::string_view text);

    Colour WithAlpha(float alpha) const { return {R, G, B, alpha}; }
    glm::vec4 ToVector() const { return {R, G, B, A}; }
    // One byte a channel, red first in memory.
    uint32_t ToBytes() const;

    bool operator==(const Colour&) const = default;
};

// For the class table.
inline bool FromText(std::string_view text, Colour& colour) {
    const std::optional<Colour> parsed = Colour::Parse(text);
    if (parsed) colour = *parsed;
    return parsed.has_value();
}

inline Colour operator*(const Colour& a, const Colour& b) {
    return {a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A};
}

// `t` is not clamped.
Colour Lerp(const Colour& from, const Colour& to, float t);

} // namespace platform
