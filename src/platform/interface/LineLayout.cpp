#include "platform/interface/LineLayout.h"

#include "platform/interface/Rectangle.h"
#include "platform/objects/Object.h"

namespace platform {

DESCRIBE(LineLayout, Layout, before, after, spacing, grows, equalSizes)
DESCRIBE(VerticalLayout, LineLayout)
DESCRIBE(HorizontalLayout, LineLayout)

namespace {

// Returns the child's rectangle, or null if the child is not part of the line.
Rectangle* RectangleInLine(const Object& child, int axis) {
    auto* rectangle = child.IsActive() ? child.Get<Rectangle>() : nullptr;
    const bool isPart = rectangle && rectangle->AnchorMin()[axis] == rectangle->AnchorMax()[axis];
    return isPart ? rectangle : nullptr;
}

} // namespace

void LineLayout::LayOut() {
    const int axis = Axis();
    auto* own = Get<Rectangle>();
    if (!own) return;
    if (equalSizes) {
        ShareLength(own->Size()[axis]);
    } else if (grows) {
        float length = before + after - spacing;
        for (const auto& child : Owner().Children()) {
            if (const Rectangle* rectangle = RectangleInLine(*child, axis))
                length += rectangle->Size()[axis] + spacing;
        }
        glm::vec2 size = own->Size();
        size[axis] = std::max(length, 0.0f);
        own->ResizeFromAnchor(size);
    }

    const bool isDownwards = axis == 1;
    const Area area = own->LocalArea();
    float cursor = isDownwards ? area.Max.y - before : area.Min.x + before;
    for (const auto& child : Owner().Children()) {
        const Rectangle* rectangle = RectangleInLine(*child, axis);
        if (!rectangle) continue;
        const float length = rectangle->Size()[axis];
        const float low = isDownwards ? cursor - length : cursor;
        cursor += isDownwards ? -length - spacing : length + spacing;
        glm::vec3 position = child->LocalPosition();
        position[axis] = low + rectangle->Pivot()[axis] * length;
        if (position != child->LocalPosition()) child->SetLocalPosition(position);
    }
}

void LineLayout::ShareLength(float length) const {
    const int axis = Axis();
    const auto count = static_cast<float>(std::ranges::count_if(
        Owner().Children(), [axis](const auto& child) { return RectangleInLine(*child, axis) != nullptr; }));
    for (const auto& child : Owner().Children()) {
        Rectangle* rectangle = RectangleInLine(*child, axis);
        if (!rectangle) continue;
        // A child in the line has one anchor on this axis, so its size offset is its size.
        glm::vec2 size = rectangle->SizeOffset();
        size[axis] = std::max((length - before - after + spacing) / count - spacing, 0.0f);
        rectangle->SetSizeOffset(size);
    }
}

} // namespace platform
