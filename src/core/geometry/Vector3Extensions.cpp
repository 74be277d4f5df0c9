#include "core/geometry/Vector3Extensions.h"

#include "platform/maths/Smoothing.h"
#include "platform/objects/Time.h"

namespace Zephrun {

glm::vec3 Vector3Extensions::SmoothDampIndependentAxis(const glm::vec3& current, const glm::vec3& target,
                                                       glm::vec3& currentVelocity,
                                                       const glm::vec3& smoothTime) {
    glm::vec3 result;
    for (int i = 0; i < 3; ++i) {
        result[i] = platform::SmoothDamp(current[i], target[i], currentVelocity[i], smoothTime[i],
                                         platform::Time::Delta());
    }
    return result;
}

glm::vec3 Vector3Extensions::SmoothDampAngleIndependentAxis(const glm::vec3& current, const glm::vec3& target,
                                                            glm::vec3& currentVelocity,
                                                            const glm::vec3& smoothTime) {
    glm::vec3 result;
    for (int i = 0; i < 3; ++i) {
        result[i] = platform::SmoothDampAngle(current[i], target[i], currentVelocity[i], smoothTime[i],
                                              platform::Time::Delta());
    }
    return result;
}

} // namespace Zephrun
