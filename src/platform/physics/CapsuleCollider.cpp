#include "platform/physics/CapsuleCollider.h"

namespace platform {

DESCRIBE(CapsuleCollider, Collider, radius, SetRadius, m_radius, height, SetHeight, m_height)

void CapsuleCollider::SetRadius(float radius) {
    m_radius = radius;
    InvalidateShape();
}

void CapsuleCollider::SetHeight(float height) {
    m_height = height;
    InvalidateShape();
}

void CapsuleCollider::CopySettings(const CapsuleCollider& from) {
    s_class.CopyFields(&from, this);
    InvalidateShape();
}

Volume CapsuleCollider::ScaledVolume(const glm::vec3& scale) const {
    const float scaledRadius = m_radius * std::max(scale.x, scale.z);
    return {.Kind = Volume::Shape::Capsule,
            .Radius = scaledRadius,
            .HalfLength = std::max(m_height * scale.y * 0.5f - scaledRadius, 0.0f)};
}

} // namespace platform
