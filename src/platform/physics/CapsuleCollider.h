#pragma once

#include "platform/physics/Collider.h"

namespace platform {

// A capsule-shaped collider along its object's y axis.
class CapsuleCollider : public Collider {
    REFLECTED
public:
    float radius() const { return m_radius; }
    void SetRadius(float radius);
    // Includes both end caps.
    float height() const { return m_height; }
    void SetHeight(float height);
    void CopySettings(const CapsuleCollider& from);

protected:
    Volume ScaledVolume(const glm::vec3& scale) const override;

private:
    float m_radius = 0.5f;
    float m_height = 2;
};

} // namespace platform
