#include "platform/physics/BoxCollider.h"

namespace platform {

DESCRIBE(BoxCollider, Collider, size, SetSize, m_size)

void BoxCollider::SetSize(const glm::vec3& size) {
    m_size = size;
    InvalidateShape();
}

void BoxCollider::CopySettings(const BoxCollider& from) {
    s_class.CopyFields(&from, this);
    InvalidateShape();
}

Volume BoxCollider::ScaledVolume(const glm::vec3& scale) const {
    return {.Kind = Volume::Shape::Box, .HalfSize = m_size * scale * 0.5f};
}

} // namespace platform
