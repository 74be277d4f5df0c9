/*
 * Turns a camera's pose and projection into matrices, and converts points between world and
 * viewport. The two point conversions undo each other for the same aspect, since both use view
 * depth as z.
 */
#include "platform/drawing/View.h"

#include <glm/gtc/matrix_transform.hpp>

namespace platform {

glm::mat4 View::WorldToView() const {
    // The translation applies first, then the inverse rotation. The conjugate is the inverse only
    // for a unit quaternion.
    return glm::translate(glm::mat4_cast(glm::conjugate(Rotation)), -Position);
}

glm::mat4 View::ViewToClip(float aspect) const {
    if (HalfHeight > 0) {
        return glm::orthoLH_NO(-HalfHeight * aspect, HalfHeight * aspect, -HalfHeight, HalfHeight, Near, Far);
    }
    return glm::perspectiveLH_NO(glm::radians(FieldOfView), aspect, Near, Far);
}

glm::vec3 View::WorldToViewport(glm::vec3 point, float aspect) const {
    const glm::vec4 seen = WorldToView() * glm::vec4(point, 1);
    const glm::vec4 clip = ViewToClip(aspect) * seen;
    return {clip.x / clip.w / 2 + 0.5f, clip.y / clip.w / 2 + 0.5f, seen.z};
}

glm::vec3 View::ViewportToWorld(glm::vec3 point, float aspect) const {
    // In perspective the visible half height grows with depth: at 60 degrees and depth 10 it is
    // about 5.77.
    const float halfHeight = HalfHeight > 0 ? HalfHeight : std::tan(glm::radians(FieldOfView) / 2) * point.z;
    const glm::vec3 seen((point.x * 2 - 1) * halfHeight * aspect, (point.y * 2 - 1) * halfHeight, point.z);
    return Position + Rotation * seen;
}

} // namespace platform
