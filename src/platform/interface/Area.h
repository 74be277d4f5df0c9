#pragma once

#include <limits>

#include <glm/common.hpp>
#include <glm/vec2.hpp>

namespace platform {

// An axis-aligned rectangle. Min is the bottom left corner and Max the top right one.
struct Area {
    glm::vec2 Min{0};
    glm::vec2 Max{0};

    static Area Everywhere() {
        constexpr float infinity = std::numeric_limits<float>::infinity();
        return {glm::vec2(-infinity), glm::vec2(infinity)};
    }

    glm::vec2 Size() const { return Max - Min; }
    glm::vec2 Center() const { return (Min + Max) / 2.0f; }
    bool IsEmpty() const { return Min.x >= Max.x || Min.y >= Max.y; }
    bool Contains(const glm::vec2& point) const {
        return point.x >= Min.x && point.x < Max.x && point.y >= Min.y && point.y < Max.y;
    }
    Area Intersect(const Area& other) const { return {glm::max(Min, other.Min), glm::min(Max, other.Max)}; }
    bool operator==(const Area&) const = default;
};

} // namespace platform
