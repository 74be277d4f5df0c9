#include "platform/interface/Rectangle.h"

#include "platform/objects/Object.h"

namespace platform {

DESCRIBE(Rectangle, Component, rect, SetRect, m_anchorMin, m_anchorMax, m_pivot, m_sizeOffset, m_size,
         m_reference)

Placement Rectangle::rect() const {
    return {m_anchorMin, m_anchorMax, m_pivot, AnchoredPosition(), m_sizeOffset};
}

void Rectangle::SetRect(const Placement& placement) {
    const Area before = LocalArea();
    const Object* parent = Owner().Parent();
    const Rectangle* around = parent ? parent->Get<Rectangle>() : nullptr;
    const Area space = around ? around->LocalArea() : Area{};
    m_anchorMin = placement.AnchorMin;
    m_anchorMax = placement.AnchorMax;
    m_pivot = placement.Pivot;
    m_sizeOffset = placement.SizeOffset;

    const glm::vec2 low = space.Min + space.Size() * m_anchorMin;
    const glm::vec2 high = space.Min + space.Size() * m_anchorMax;
    m_size = high - low + m_sizeOffset;
    m_reference = low + (high - low) * m_pivot;
    SetAnchoredPosition(placement.Position);
    if (LocalArea() == before) return;
    for (const auto& child : Owner().Children()) {
        if (auto* rectangle = child->Get<Rectangle>()) rectangle->SetRect(rectangle->rect());
    }
}

void Rectangle::SetAnchors(const glm::vec2& low, const glm::vec2& high) {
    Placement placement = rect();
    placement.AnchorMin = low;
    placement.AnchorMax = high;
    SetRect(placement);
}

void Rectangle::SetPivot(const glm::vec2& pivot) {
    Placement placement = rect();
    placement.Pivot = pivot;
    SetRect(placement);
}

void Rectangle::SetSizeOffset(const glm::vec2& sizeOffset) {
    if (sizeOffset == m_sizeOffset) return;
    Placement placement = rect();
    placement.SizeOffset = sizeOffset;
    SetRect(placement);
}

void Rectangle::SetSize(const glm::vec2& size) { SetSizeOffset(m_sizeOffset + size - m_size); }

void Rectangle::ResizeFromAnchor(const glm::vec2& size) {
    if (size == m_size) return;
    const glm::vec2 tied = (m_anchorMin + m_anchorMax) / 2.0f;
    Placement placement = rect();
    placement.Position += (size - m_size) * (m_pivot - tied);
    placement.SizeOffset += size - m_size;
    SetRect(placement);
}

glm::vec2 Rectangle::AnchoredPosition() const { return glm::vec2(Owner().LocalPosition()) - m_reference; }

void Rectangle::SetAnchoredPosition(const glm::vec2& position) {
    const glm::vec3& current = Owner().LocalPosition();
    const glm::vec3 wanted(m_reference + position, current.z);
    if (wanted != current) Owner().SetLocalPosition(wanted);
}

std::array<glm::vec3, 4> Rectangle::WorldCorners() const {
    const auto [low, high] = LocalArea();
    const Object& object = Owner();
    return {object.PointToWorld({low, 0}), object.PointToWorld({low.x, high.y, 0}),
            object.PointToWorld({high, 0}), object.PointToWorld({high.x, low.y, 0})};
}

// The position that the object brings along counts from where it stood in its last parent.
void Rectangle::OnParentChanged() { SetRect(rect()); }

} // namespace platform
