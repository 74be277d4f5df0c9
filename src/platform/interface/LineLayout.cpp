#include "platform/interface/LineLayout.h"

#include "platform/interface/Rectangle.h"
#include "platform/objects/Object.h"
#include "platform/objects/Time.h"

namespace platform {

DESCRIBE(LineLayout, Layout, before, after, spacing, grows, glide, equalSizes)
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

void LineLayout::OnDisable() {
    Layout::OnDisable();
    m_length.reset();
}

void LineLayout::LayOut() {
    const int axis = Axis();
    float gap = 0;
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
        gap = GapBefore(length);
        glm::vec2 size = own->Size();
        size[axis] = std::max(length + gap, 0.0f);
        own->ResizeFromAnchor(size);
    }

    const bool isDownwards = axis == 1;
    const Area area = own->LocalArea();
    float cursor = isDownwards ? area.Max.y - before - gap : area.Min.x + before + gap;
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

// Returns the space before the first child that makes up for the latest change of the length. It shrinks to
// 0, and is negative after the line has become longer.
float LineLayout::GapBefore(float length) {
    if (glide <= 0) return 0;
    const auto progress = static_cast<float>((Time::Real() - m_changeTime) / glide);
    const float remaining = std::max(1 - progress, 0.0f);
    const float gap = m_gap * remaining * remaining;
    if (m_length == length) return gap;
    m_gap = m_length ? gap + *m_length - length : 0;
    m_length = length;
    m_changeTime = Time::Real();
    return m_gap;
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
