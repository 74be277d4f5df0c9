/*
 * Derives world poses from local ones along the parent chain. World setters convert to the
 * parent's space and end in a local setter, which invalidates the cached matrices of the subtree;
 * ToWorld() rebuilds them on demand. Rotation() and Scale() walk the ancestors on each call
 * instead of using the cache.
 */
#include "platform/objects/Object.h"

namespace platform {

void Object::SetLocalPosition(const glm::vec3& position) {
    m_localPosition = position;
    InvalidateWorldMatrix();
}

void Object::SetLocalRotation(const glm::quat& rotation) {
    m_localRotation = rotation;
    InvalidateWorldMatrix();
}

void Object::SetLocalScale(const glm::vec3& scale) {
    m_localScale = scale;
    InvalidateWorldMatrix();
}

void Object::SetPosition(const glm::vec3& position) {
    SetLocalPosition(m_parent ? m_parent->PointToLocal(position) : position);
}

void Object::SetRotation(const glm::quat& rotation) {
    // World rotation is parent times local, so the parent's inverse goes on the left. With a
    // parent at 90 degrees and a target of 120 about the same axis, the local rotation is 30.
    SetLocalRotation(m_parent ? glm::inverse(m_parent->Rotation()) * rotation : rotation);
}

void Object::SetPose(const glm::vec3& position, const glm::quat& rotation) {
    // Written directly, because SetPosition() below invalidates the matrix for both changes.
    m_localRotation = m_parent ? glm::inverse(m_parent->Rotation()) * rotation : rotation;
    SetPosition(position);
}

glm::quat Object::Rotation() const {
    glm::quat rotation = m_localRotation;
    for (const Object* parent = m_parent; parent; parent = parent->m_parent)
        rotation = parent->m_localRotation * rotation;
    return rotation;
}

glm::vec3 Object::Scale() const {
    // A product per axis that ignores rotations between the levels: 2 above 3 on x gives 6.
    glm::vec3 scale = m_localScale;
    for (const Object* parent = m_parent; parent; parent = parent->m_parent) scale *= parent->m_localScale;
    return scale;
}

const glm::mat4& Object::ToWorld() const {
    if (!m_isWorldMatrixValid) {
        glm::mat4 local = glm::mat4_cast(m_localRotation);
        // Scaling the columns applies the scale before the rotation.
        local[0] *= m_localScale.x;
        local[1] *= m_localScale.y;
        local[2] *= m_localScale.z;
        local[3] = glm::vec4(m_localPosition, 1);
        // This also validates the ancestors, which InvalidateWorldMatrix() relies on when it stops
        // at an invalid matrix.
        m_toWorld = m_parent ? m_parent->ToWorld() * local : local;
        m_isWorldMatrixValid = true;
    }
    return m_toWorld;
}

// World matrices are computed lazily. If this one is already invalid, so are those of all descendants, so
// repeated moves visit the children only once.
void Object::InvalidateWorldMatrix() {
    ++m_poseVersion;
    if (!m_isWorldMatrixValid) return;
    m_isWorldMatrixValid = false;
    for (const auto& child : m_children) child->InvalidateWorldMatrix();
}

} // namespace platform
