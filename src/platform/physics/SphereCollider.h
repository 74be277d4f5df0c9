#pragma once

#include "platform/physics/Collider.h"

namespace platform {

// A spherical collider.
class SphereCollider : public Collider {
    REFLECTED
public:
    float radius() const { return m_radius; }
    void SetRadius(float radius);
    void CopySettings(const SphereCollider& from);

protected:
    Volume ScaledVolume(const glm::vec3& scale) const override;

private:
    float m_radius = 0.5f;
};

} // namespace platform
