#include "platform/physics/CapsuleCollider.h"

namespace platform {

DESCRIBE(CapsuleCollider, Collider, m_radius, m_height)

void CapsuleCollider::SetRadius(float radius) {
    m_radius = radius;
    InvalidateShape();
}

void CapsuleCollider::SetHeight(float height) {
    m_height = height;
    InvalidateShape();
}

void CapsuleCollider::CopySettings(const CapsuleCollider& from) {
    SetCenter(from.Center());
    SetRadius(from.m_radius);
    SetHeight(from.m_height);
}

Volume CapsuleCollider::ScaledVolume(const glm::vec3& scale) const {
    const float radius = m_radius * std::max(scale.x, scale.z);
    return {.Kind = Volume::Shape::Capsule,
            .Radius = radius,
            .HalfLength = std::max(m_height * scale.y * 0.5f - radius, 0.0f)};
}

} // namespace platform
