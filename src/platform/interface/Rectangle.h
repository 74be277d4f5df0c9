#pragma once

#include "platform/interface/Area.h"
#include "platform/interface/Placement.h"
#include "platform/objects/Component.h"

#include <array>

namespace platform {

// The position and size of an element of the interface. It is the first component of its object. Changes take
// effect at once, also for descendants. Rotation, scale and position are stored in the object; the anchored
// position is derived from the local position.
class Rectangle : public Component {
    REFLECTED
public:
    Placement rect() const;
    void SetRect(const Placement& placement);

    // Placement explains these values.
    const glm::vec2& AnchorMin() const { return m_anchorMin; }
    const glm::vec2& AnchorMax() const { return m_anchorMax; }
    void SetAnchors(const glm::vec2& min, const glm::vec2& max);
    const glm::vec2& Pivot() const { return m_pivot; }
    void SetPivot(const glm::vec2& pivot);
    glm::vec2 AnchoredPosition() const;
    void SetAnchoredPosition(const glm::vec2& position);
    const glm::vec2& SizeOffset() const { return m_sizeOffset; }
    void SetSizeOffset(const glm::vec2& sizeOffset);

    const glm::vec2& Size() const { return m_size; }
    void SetSize(const glm::vec2& size);
    // Like `SetSize`, but the anchored edge stays in place.
    void ResizeFromAnchor(const glm::vec2& size);
    // The rectangle in the object's local space, with the pivot at 0, 0.
    Area LocalArea() const { return {-m_pivot * m_size, (1.0f - m_pivot) * m_size}; }
    // Bottom left, top left, top right, bottom right.
    std::array<glm::vec3, 4> WorldCorners() const;

protected:
    void OnParentChanged() override;

private:
    glm::vec2 m_anchorMin{0};
    glm::vec2 m_anchorMax{1};
    glm::vec2 m_pivot{0.5f};
    glm::vec2 m_sizeOffset{0};
    glm::vec2 m_size{0};
    glm::vec2 m_reference{0}; // the origin of the anchored position, in the parent's space
};

} // namespace platform
