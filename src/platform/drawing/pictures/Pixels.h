#pragma once

#include <cstddef>
#include <cstdint>
#include <filesystem>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include <glm/vec2.hpp>

#include "platform/drawing/Color.h"

namespace platform {

// An RGBA bitmap in memory, with one byte per channel and the bottom row first.
struct Pixels {
    glm::ivec2 Size{0};
    std::vector<uint32_t> Data;

    Pixels() = default;
    explicit Pixels(glm::ivec2 size) : Size(size), Data(size_t(size.x) * size.y) {}

    uint32_t& At(int x, int y) { return Data[size_t(y) * Size.x + x]; }
    uint32_t At(int x, int y) const { return Data[size_t(y) * Size.x + x]; }
    Color ColorAt(int x, int y) const;

    // Multiplies the colours by their alpha, as the renderer expects.
    void Premultiply();

    // Decodes PNG, JPEG or another format that is detected from the content. Returns nothing on failure.
    static std::optional<Pixels> Decode(std::span<const std::byte> file);
    // Stretches the SVG to this size. Returns nothing if it is invalid.
    static std::optional<Pixels> RasterizeSvg(std::string_view svg, glm::ivec2 size);
    std::vector<std::byte> EncodePng() const;
    void SavePng(const std::filesystem::path& path) const; // throws an Error
};

} // namespace platform
