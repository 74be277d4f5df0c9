#include "presentation/camera/movers/CameraMover.h"

#include "core/geometry/Vector3Extensions.h"
#include "platform/maths/Rotations.h"
#include "platform/objects/Object.h"

namespace Zephrun {

DESCRIBE(CameraMover, Component, m_latitudinalRotationAngle, m_longditudinalRotationAngle,
         m_distanceFromTarget, m_lookAheadOffset, m_rollMultiplier)

glm::vec3 CameraMover::OrbitOffset(const glm::quat& targetRotation) const {
    const glm::quat orbit = FromEuler({m_longditudinalRotationAngle, m_latitudinalRotationAngle, 0});
    return targetRotation * orbit * glm::vec3(0, 0, m_distanceFromTarget);
}

glm::quat CameraMover::LookAlong(const glm::vec3& direction, const glm::vec3& targetUp) const {
    return LookRotation(direction,
                        glm::mix(glm::vec3(0, 1, 0), targetUp, std::clamp(m_rollMultiplier, 0.0f, 1.0f)));
}

glm::quat CameraMover::SmoothRotation(const glm::quat& goal, glm::vec3& velocity,
                                      const glm::vec3& smoothTimes) const {
    return FromEuler(Vector3Extensions::SmoothDampAngleIndependentAxis(ToEuler(Owner().Rotation()),
                                                                       ToEuler(goal), velocity, smoothTimes));
}

} // namespace Zephrun
