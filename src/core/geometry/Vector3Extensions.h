#pragma once

#include <glm/mat4x4.hpp>
#include <glm/vec3.hpp>

namespace Zephrun {

class Vector3Extensions {
public:
    // `t` may lie beyond 0..1.
    static glm::vec3 LerpUnclamped(const glm::vec3& from, const glm::vec3& to, float t) {
        return from + (to - from) * t;
    }
    // Damped steps by the frame's game time, with a smooth time for each axis. The second form takes angles
    // in degrees and turns the shorter way.
    static glm::vec3 SmoothDampIndependentAxis(const glm::vec3& current, const glm::vec3& target,
                                               glm::vec3& currentVelocity, const glm::vec3& smoothTime);
    static glm::vec3 SmoothDampAngleIndependentAxis(const glm::vec3& current, const glm::vec3& target,
                                                    glm::vec3& currentVelocity, const glm::vec3& smoothTime);

    static glm::vec3 ExtractTranslationFromMatrix(const glm::mat4& matrix) { return glm::vec3(matrix[3]); }
};

} // namespace Zephrun
