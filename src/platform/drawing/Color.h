#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include <glm/vec4.hpp>

namespace platform {

// An RGBA colour with channels from 0 to 1. Alpha is not premultiplied.
struct Color {
    float R = 1;
    float G = 1;
    float B = 1;
    float A = 1;

    // `rgb` is 0xRRGGBB.
    static constexpr Color Rgb(uint32_t rgb, float opacity = 1) {
        return {((rgb >> 16) & 255) / 255.0f, ((rgb >> 8) & 255) / 255.0f, (rgb & 255) / 255.0f, opacity};
    }
    static constexpr std::string_view ExpectedFormat = "a colour such as #FFD54A or #14213DC7";
    // Accepts "#RRGGBB" or "#RRGGBBAA".
    static std::optional<Color> Parse(std::string_view text);

    Color WithAlpha(float alpha) const { return {R, G, B, alpha}; }
    glm::vec4 ToVector() const { return {R, G, B, A}; }
    // Packs one byte per channel, with red first in memory.
    uint32_t ToBytes() const;

    bool operator==(const Color&) const = default;
};

// Reads a colour as data files write it: a hex value or a name from the StyleSheet.
bool FromText(std::string_view text, Color& color);

inline Color operator*(const Color& a, const Color& b) {
    return {a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A};
}

// `t` is not clamped.
Color Lerp(const Color& from, const Color& to, float t);

} // namespace platform
