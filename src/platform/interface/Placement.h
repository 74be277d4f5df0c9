#pragma once

#include <string_view>

#include <glm/vec2.hpp>

namespace platform {

// The position and size of a rectangle within its parent. In layout files:
//
//     fill                             covers the parent
//     fill 30 90 30 260                with margins: left, top, right, bottom
//     center 0 40 620 560              40 above the centre, 620 wide, 560 high
//     bottomRight 20 40 260 100        20 from the right edge, 40 from the bottom
//     top 20 0 * 120                   * stretches: 20 from the left and from the right
//
// The anchors are center, left, right, top, bottom, topLeft, topRight, bottomLeft and bottomRight. The first
// two numbers are distances inwards from the anchor's edges. On a centred axis they are offsets to the right
// and up. Two optional numbers at the end give the pivot, around which the rectangle rotates and scales. 0 0
// is the bottom left corner, and the default is the centre.
struct Placement {
    // The anchors are fractions of the parent: 0 is its left or bottom edge, 1 its right or top edge.
    glm::vec2 AnchorMin{0};
    glm::vec2 AnchorMax{1};
    glm::vec2 Pivot{0.5f};
    // The pivot's offset from where it would be if the rectangle spanned the anchors exactly.
    glm::vec2 Position{0};
    // The size minus the distance between the anchors. If the anchors coincide, this is the size.
    glm::vec2 SizeOffset{0};

    static constexpr std::string_view ExpectedFormat =
        "a placement such as \"center 0 0 620 560\" or \"fill\"";

    bool operator==(const Placement&) const = default;
};

bool FromText(std::string_view text, Placement& placement);

// An anchor name, parsed to a point between 0, 0 and 1, 1.
struct Alignment {
    glm::vec2 Point{0.5f};

    static constexpr std::string_view ExpectedFormat =
        "one of center, left, right, top, bottom, topLeft, topRight, bottomLeft, bottomRight";

    bool operator==(const Alignment&) const = default;
};

bool FromText(std::string_view text, Alignment& alignment);

} // namespace platform
