#pragma once

#include "platform/interface/Placement.h"
#include "platform/objects/Component.h"

#include <array>

namespace platform {

// Low is the left bottom corner, High the right top one.
struct Area {
    glm::vec2 Min{0};
    glm::vec2 Max{0};

    glm::vec2 Size() const { return Max - Min; }
    glm::vec2 Center() const { return (Min + Max) / 2.0f; }
    bool Contains(const glm::vec2& point) const {
        return point.x >= Min.x && point.x < Max.x && point.y >= Min.y && point.y < Max.y;
    }
    bool operator==(const Area&) const = default;
};

// The place and the size of an element of the interface, the first component of its object. Whatever is
// written holds at once, for everything below it too. Rotation and scale are the object's own, and so is the
// position: the anchored position is another way to say it.
class Rectangle : public Component {
    REFLECTED
public:
    Placement rect() const;
    void SetRect(const Placement& placement);

    // See Placement for what each of these means.
    const glm::vec2& AnchorMin() const { return m_anchorMin; }
    const glm::vec2& AnchorMax() const { return m_anchorMax; }
    void SetAnchors(const glm::vec2& low, const glm::vec2& high);
    const glm::vec2& Pivot() const { return m_pivot; }
    void SetPivot(const glm::vec2& pivot);
    glm::vec2 AnchoredPosition() const;
    void SetAnchoredPosition(const glm::vec2& position);
    const glm::vec2& SizeOffset() const { return m_sizeOffset; }
    void SetSizeOffset(const glm::vec2& sizeOffset);

    const glm::vec2& Size() const { return m_size; }
    void SetSize(const glm::vec2& size);
    // The same, but the edge that the anchors tie it to stays where it is.
    void ResizeFromAnchor(const glm::vec2& size);
    // In the object's own space, where the pivot is 0, 0.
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
    glm::vec2 m_reference{0}; // where the anchored position counts from, in the parent's space
};

} // namespace platform
