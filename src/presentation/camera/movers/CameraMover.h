#pragma once

#include "core/Platform.h"

#include <glm/gtc/quaternion.hpp>

namespace Zephrun {

// The base class of the components that move a camera proxy. A mover keeps its object on an orbit around a
// target and looks at a point ahead of that target.
class CameraMover : public Component {
    REFLECTED
public:
    // Runs after the character.
    static constexpr int FrameOrder = 100;

protected:
    // The position on the orbit, relative to a target with this rotation.
    glm::vec3 OrbitOffset(const glm::quat& targetRotation) const;
    glm::quat LookAlong(const glm::vec3& direction, const glm::vec3& targetUp) const;
    // One smoothing step from the object's rotation to `goal`, with a smooth time for each Euler angle.
    glm::quat SmoothRotation(const glm::quat& goal, glm::vec3& velocity, const glm::vec3& smoothTimes) const;

    // In degrees. 0 and 0 is in front of the target; 180 and -20 is behind and above it.
    float m_latitudinalRotationAngle = 0;
    float m_longditudinalRotationAngle = 0;
    float m_distanceFromTarget = 10;
    glm::vec3 m_lookAheadOffset{0};
    float m_rollMultiplier = 0; // 0 keeps the world's up direction, 1 takes the target's
};

} // namespace Zephrun
