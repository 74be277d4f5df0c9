/*
 * Counts the children that have a cell, resizes its own rectangle to their rows if asked to, and
 * then moves each child to its cell. The resize must come first, because the cells are measured
 * from the resulting area.
 */
#include "platform/interface/GridLayout.h"

#include "platform/interface/Rectangle.h"
#include "platform/objects/Object.h"

namespace platform {

DESCRIBE(GridLayout, Layout, columns, before, after, spacing, grows)

namespace {

// Returns the child's rectangle, or null if the child has no cell.
const Rectangle* RectangleInGrid(const Object& child) {
    const auto* rectangle = child.IsActive() ? child.Get<Rectangle>() : nullptr;
    const bool stretches = rectangle && rectangle->AnchorMin().x != rectangle->AnchorMax().x &&
                           rectangle->AnchorMin().y != rectangle->AnchorMax().y;
    return stretches ? nullptr : rectangle;
}

} // namespace

void GridLayout::LayOut() {
    auto* own = Get<Rectangle>();
    if (!own || columns < 1) return;
    int count = 0;
    float height = 0;
    for (const auto& child : Owner().Children()) {
        const Rectangle* rectangle = RectangleInGrid(*child);
        if (rectangle && count++ == 0) height = rectangle->Size().y;
    }
    const float pitch = height + spacing;
    if (grows) {
        // Rounds up: 9 children in 4 columns make (9 + 3) / 4 = 3 rows. With a height of 100 and a
        // spacing of 10 they take 3 * 110 - 10 = 320, as no spacing follows the last row.
        const auto rows = static_cast<float>((count + columns - 1) / columns);
        own->ResizeFromAnchor({own->Size().x, before + after + (count > 0 ? rows * pitch - spacing : 0)});
    }

    const Area area = own->LocalArea();
    const float width = area.Size().x / static_cast<float>(columns);
    int index = 0;
    for (const auto& child : Owner().Children()) {
        const Rectangle* rectangle = RectangleInGrid(*child);
        if (!rectangle) continue;
        // With 4 columns, index 5 falls in column 1 and row 1, so its centre is 1.5 widths from
        // the left and one pitch below the first row.
        const glm::vec2 center{area.Min.x + (static_cast<float>(index % columns) + 0.5f) * width,
                               area.Max.y - before - static_cast<float>(index / columns) * pitch -
                                   height / 2};
        ++index;
        // A local position is that of the pivot. For a pivot of 0, a child 40 wide is placed 20
        // left of the centre.
        const glm::vec2 pivot = center + (rectangle->Pivot() - 0.5f) * rectangle->Size();
        const glm::vec3 position(pivot, child->LocalPosition().z);
        if (position != child->LocalPosition()) child->SetLocalPosition(position);
    }
}

} // namespace platform
