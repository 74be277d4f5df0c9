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
    const Rectangle* parentRectangle = parent ? parent->Get<Rectangle>() : nullptr;
    const Area space = parentRectangle ? parentRectangle->LocalArea() : Area{};
    m_anchorMin = placement.AnchorMin;
    m_anchorMax = placement.AnchorMax;
    m_pivot = placement.Pivot;
    m_sizeOffset = placement.SizeOffset;

    const glm::vec2 min = space.Min + space.Size() * m_anchorMin;
    const glm::vec2 max = space.Min + space.Size() * m_anchorMax;
    m_size = max - min + m_sizeOffset;
    m_reference = min + (max - min) * m_pivot;
    SetAnchoredPosition(placement.Position);
    if (LocalArea() == before) return;
    for (const auto& child : Owner().Children()) {
        if (auto* rectangle = child->Get<Rectangle>()) rectangle->SetRect(rectangle->rect());
    }
}

void Rectangle::SetAnchors(const glm::vec2& min, const glm::vec2& max) {
    Placement placement = rect();
    placement.AnchorMin = min;
    placement.AnchorMax = max;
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
    const glm::vec2 anchorCenter = (m_anchorMin + m_anchorMax) / 2.0f;
    Placement placement = rect();
    placement.Position += (size - m_size) * (m_pivot - anchorCenter);
    placement.SizeOffset += size - m_size;
    SetRect(placement);
}

glm::vec2 Rectangle::AnchoredPosition() const { return glm::vec2(Owner().LocalPosition()) - m_reference; }

void Rectangle::SetAnchoredPosition(const glm::vec2& position) {
    const glm::vec3& current = Owner().LocalPosition();
    const glm::vec3 target(m_reference + position, current.z);
    if (target != current) Owner().SetLocalPosition(target);
}

std::array<glm::vec3, 4> Rectangle::WorldCorners() const {
    const auto [min, max] = LocalArea();
    const Object& object = Owner();
    return {object.PointToWorld({min, 0}), object.PointToWorld({min.x, max.y, 0}),
            object.PointToWorld({max, 0}), object.PointToWorld({max.x, min.y, 0})};
}

// Keeps the anchored position: `m_reference` still refers to the old parent when `rect()` is read.
void Rectangle::OnParentChanged() { SetRect(rect()); }

} // namespace platform
