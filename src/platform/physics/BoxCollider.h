#pragma once

#include "platform/physics/Collider.h"

namespace platform {

// A box-shaped collider, aligned with its object's axes.
class BoxCollider : public Collider {
    REFLECTED
public:
    const glm::vec3& size() const { return m_size; }
    void SetSize(const glm::vec3& size);
    void CopySettings(const BoxCollider& from);

protected:
    Volume ScaledVolume(const glm::vec3& scale) const override;

private:
    glm::vec3 m_size{1};
};

} // namespace platform
