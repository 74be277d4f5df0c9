#include "platform/physics/SphereCollider.h"

namespace platform {

DESCRIBE(SphereCollider, Collider, m_radius)

void SphereCollider::SetRadius(float radius) {
    m_radius = radius;
    Reshape();
}

void SphereCollider::CopySettings(const SphereCollider& from) {
    SetCenter(from.Center());
    SetRadius(from.m_radius);
}

// Stays round whatever the scale.
Volume SphereCollider::Shape(const glm::vec3& scale) const {
    return {.Kind = Volume::Form::Sphere, .Radius = m_radius * std::max({scale.x, scale.y, scale.z})};
}

} // namespace platform
