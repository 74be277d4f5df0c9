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

// A picture in memory: a byte each for red, green, blue and opacity, the bottom row first.
struct Pixels {
    glm::ivec2 Size{0};
    std::vector<uint32_t> Data;

    Pixels() = default;
    explicit Pixels(glm::ivec2 size) : Size(size), Data(size_t(size.x) * size.y) {}

    uint32_t& At(int x, int y) { return Data[size_t(y) * Size.x + x]; }
    uint32_t At(int x, int y) const { return Data[size_t(y) * Size.x + x]; }
    Color ColorAt(int x, int y) const;

    // As drawing needs it: the colours multiplied by their opacity.
    void Premultiply();

    // PNG, JPEG or another format that the content tells; none when it cannot be read.
    static std::optional<Pixels> Decode(std::span<const std::byte> file);
    // An SVG in this size; none when it is damaged.
    static std::optional<Pixels> RasterizeSvg(std::string_view svg, glm::ivec2 size);
    std::vector<std::byte> EncodePng() const;
    void SavePng(const std::filesystem::path& path) const; // raises an Error
};

} // namespace platform
