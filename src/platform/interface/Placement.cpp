/*
 * Parses the placements and alignments of layout files. A placement is split into words, the words
 * become six numbers (two distances, width, height and pivot, or four margins and pivot), and each
 * axis is then either stretched over the parent or fixed to one anchor.
 */
#include "platform/interface/Placement.h"

#include "platform/text/Parse.h"
#include "platform/text/Unicode.h"

#include <algorithm>
#include <array>
#include <optional>
#include <vector>

namespace platform {
namespace {

struct NamedAnchor {
    std::string_view Name;
    glm::vec2 Anchor;
};
constexpr NamedAnchor namedAnchors[] = {
    {"center", {0.5f, 0.5f}}, {"left", {0, 0.5f}},    {"right", {1, 0.5f}},
    {"top", {0.5f, 1}},       {"bottom", {0.5f, 0}},  {"topLeft", {0, 1}},
    {"topRight", {1, 1}},     {"bottomLeft", {0, 0}}, {"bottomRight", {1, 0}}};

// The words are views into `text`, so they are valid only as long as its characters are.
std::vector<std::string_view> SplitWords(std::string_view text) {
    std::vector<std::string_view> words;
    for (text = Trim(text); !text.empty(); text = Trim(text)) {
        words.push_back(text.substr(0, text.find(' ')));
        text.remove_prefix(words.back().size());
    }
    return words;
}

// Stretches the rectangle over its parent on one axis, with these margins.
void Stretch(Placement& placement, int axis, float low, float high) {
    placement.AnchorMin[axis] = 0;
    placement.AnchorMax[axis] = 1;
    // For `fill 30 90 30 260` the vertical axis has low 260 and high 90. The size offset is -350,
    // and with a central pivot the position is 260 - 175 = 85.
    placement.SizeOffset[axis] = -low - high;
    placement.Position[axis] = low + placement.Pivot[axis] * placement.SizeOffset[axis];
}

void PlaceAtAnchor(Placement& placement, int axis, float anchor, float distance, float size) {
    placement.AnchorMin[axis] = placement.AnchorMax[axis] = anchor;
    placement.SizeOffset[axis] = size;
    // `distance` counts inwards from an edge, but on a centred axis it moves the middle. For
    // `bottomRight 20 40 260 100`, x has anchor 1: the left side is at -20 - 260 = -280 and the
    // central pivot at -150.
    const float low = anchor == 0 ? distance : anchor == 1 ? -distance - size : distance - size / 2;
    placement.Position[axis] = low + placement.Pivot[axis] * size;
}

} // namespace

bool FromText(std::string_view text, Alignment& alignment) {
    const auto named = std::ranges::find(namedAnchors, Trim(text), &NamedAnchor::Name);
    if (named == std::end(namedAnchors)) return false;
    alignment.Point = named->Anchor;
    return true;
}

bool FromText(std::string_view text, Placement& placement) {
    const std::vector<std::string_view> words = SplitWords(text);
    const bool fills = !words.empty() && words[0] == "fill";
    const bool hasPivot = words.size() == 7;
    // Accepts five words, seven with a pivot, or `fill` alone.
    if (!hasPivot && words.size() != 5 && !(fills && words.size() == 1)) return false;

    // Words that are left out keep these values: no margins and a central pivot.
    std::array<float, 6> numbers{0, 0, 0, 0, 0.5f, 0.5f};
    std::array<bool, 6> isStretched{};
    for (std::size_t i = 1; i < words.size(); ++i) {
        // Only the width and height of an anchored placement can be `*`. Elsewhere it fails as a
        // number.
        isStretched[i - 1] = !fills && (i == 3 || i == 4) && words[i] == "*";
        const std::optional<float> number = isStretched[i - 1] ? 0 : ParseNumber<float>(words[i]);
        if (!number) return false;
        numbers[i - 1] = *number;
    }
    // Must come first, because Stretch and PlaceAtAnchor read the pivot to compute the position.
    placement.Pivot = {numbers[4], numbers[5]};

    if (fills) {
        Stretch(placement, 0, numbers[0], numbers[2]);
        // Margins are given as left, top, right, bottom, but y points up, so the bottom margin is
        // the low one.
        Stretch(placement, 1, numbers[3], numbers[1]);
        return true;
    }
    const auto named = std::ranges::find(namedAnchors, words[0], &NamedAnchor::Name);
    if (named == std::end(namedAnchors)) return false;
    for (int axis = 0; axis < 2; ++axis) {
        if (isStretched[2 + axis])
            Stretch(placement, axis, numbers[axis], numbers[axis]);
        else
            PlaceAtAnchor(placement, axis, named->Anchor[axis], numbers[axis], numbers[2 + axis]);
    }
    return true;
}

} // namespace platform
