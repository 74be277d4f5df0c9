#include "platform/interface/Rectangle.h"

#include "platform/objects/Object.h"

namespace platform {

DESCRIBE(Rectangle, Component, rect, SetRect, m_anchorLow, m_anchorHigh, m_pivot, m_excess, m_size,
         m_reference)

Placement Rectangle::rect() const {
    return {m_anchorLow, m_anchorHigh, m_pivot, AnchoredPosition(), m_excess};
}

void Rectangle::SetRect(const Placement& placement) {
    const Area before = Own();
    const Object* parent = Owner().Parent();
    const Rectangle* around = parent ? parent->Get<Rectangle>() : nullptr;
    const Area space = around ? around->Own() : Area{};
    m_anchorLow = placement.AnchorLow;
    m_anchorHigh = placement.AnchorHigh;
    m_pivot = placement.Pivot;
    m_excess = placement.Excess;

    const glm::vec2 low = space.Low + space.Size() * m_anchorLow;
    const glm::vec2 high = space.Low + space.Size() * m_anchorHigh;
    m_size = high - low + m_excess;
    m_reference = low + (high - low) * m_pivot;
    SetAnchoredPosition(placement.Position);
    if (Own() == before) return;
    for (const auto& child : Owner().Children()) {
        if (auto* rectangle = child->Get<Rectangle>()) rectangle->SetRect(rectangle->rect());
    }
}

void Rectangle::SetAnchors(const glm::vec2& low, const glm::vec2& high) {
    Placement placement = rect();
    placement.AnchorLow = low;
    placement.AnchorHigh = high;
    SetRect(placement);
}

void Rectangle::SetPivot(const glm::vec2& pivot) {
    Placement placement = rect();
    placement.Pivot = pivot;
    SetRect(placement);
}

void Rectangle::SetExcess(const glm::vec2& excess) {
    if (excess == m_excess) return;
    Placement placement = rect();
    placement.Excess = excess;
    SetRect(placement);
}

void Rectangle::SetSize(const glm::vec2& size) { SetExcess(m_excess + size - m_size); }

void Rectangle::Grow(const glm::vec2& size) {
    if (size == m_size) return;
    const glm::vec2 tied = (m_anchorLow + m_anchorHigh) / 2.0f;
    Placement placement = rect();
    placement.Position += (size - m_size) * (m_pivot - tied);
    placement.Excess += size - m_size;
    SetRect(placement);
}

glm::vec2 Rectangle::AnchoredPosition() const { return glm::vec2(Owner().LocalPosition()) - m_reference; }

void Rectangle::SetAnchoredPosition(const glm::vec2& position) {
    const glm::vec3& current = Owner().LocalPosition();
    const glm::vec3 wanted(m_reference + position, current.z);
    if (wanted != current) Owner().SetLocalPosition(wanted);
}

std::array<glm::vec3, 4> Rectangle::WorldCorners() const {
    const auto [low, high] = Own();
    const Object& object = Owner();
    return {object.PointToWorld({low, 0}), object.PointToWorld({low.x, high.y, 0}),
            object.PointToWorld({high, 0}), object.PointToWorld({high.x, low.y, 0})};
}

// The position that the object brings along counts from where it stood in its last parent.
void Rectangle::OnParentChanged() { SetRect(rect()); }

} // namespace platform
