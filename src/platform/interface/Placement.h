#pragma once

#include <string_view>

#include <glm/vec2.hpp>

namespace platform {

// Where a rectangle stands in its parent's. In layout files:
//
//     fill                             covers the parent
//     fill 30 90 30 260                leaves free: left, top, right, bottom
//     center 0 40 620 560              40 above the middle, 620 wide, 560 high
//     bottomRight 20 40 260 100        20 from the right edge, 40 from the bottom
//     top 20 0 * 120                   * stretches: 20 from the left and from the right
//
// The places are center, left, right, top, bottom, topLeft, topRight, bottomLeft and bottomRight. The first
// two numbers lead from the place's edges inwards; along an axis without an edge they lead from the middle,
// to the right and up. Two more numbers may name the pivot, the point around which the rectangle turns and
// grows: 0 0 is its bottom left corner; without them it is the middle.
struct Placement {
    // Between these parts of the parent, 0 being its left and bottom edge, 1 its right and top edge...
    glm::vec2 AnchorMin{0};
    glm::vec2 AnchorMax{1};
    glm::vec2 Pivot{0.5f};
    // ... stands the pivot, this far from where it would be if the rectangle reached from anchor to anchor,
    glm::vec2 Position{0};
    // which it exceeds by so much. Where the anchors meet this is its size.
    glm::vec2 SizeOffset{0};

    static constexpr std::string_view ExpectedFormat = "a place such as \"center 0 0 620 560\" or \"fill\"";

    bool operator==(const Placement&) const = default;
};

bool FromText(std::string_view text, Placement& placement);

// One of the places by its name, as a point between 0, 0 and 1, 1.
struct Alignment {
    glm::vec2 Point{0.5f};

    static constexpr std::string_view ExpectedFormat =
        "one of center, left, right, top, bottom, topLeft, topRight, bottomLeft, bottomRight";

    bool operator==(const Alignment&) const = default;
};

bool FromText(std::string_view text, Alignment& alignment);

} // namespace platform
