#include "platform/physics/SphereCollider.h"

namespace platform {

DESCRIBE(SphereCollider, Collider, radius, SetRadius, m_radius)

void SphereCollider::SetRadius(float radius) {
    m_radius = radius;
    InvalidateShape();
}

void SphereCollider::CopySettings(const SphereCollider& from) {
    s_class.CopyFields(&from, this);
    InvalidateShape();
}

// Non-uniform scale uses the largest axis, so that the shape stays a sphere.
Volume SphereCollider::ScaledVolume(const glm::vec3& scale) const {
    return {.Kind = Volume::Shape::Sphere, .Radius = m_radius * std::max({scale.x, scale.y, scale.z})};
}

} // namespace platform
