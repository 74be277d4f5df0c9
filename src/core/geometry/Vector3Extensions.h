#pragma once

#include <glm/mat4x4.hpp>
#include <glm/vec3.hpp>

namespace Zephrun {

// Interpolation and smoothing for 3D vectors.
class Vector3Extensions {
public:
    static glm::vec3 LerpUnclamped(const glm::vec3& from, const glm::vec3& to, float t) {
        return from + (to - from) * t;
    }
    // Advances a damped motion by the frame's game time, with a separate smooth time for each axis. The angle
    // version takes degrees and turns in the shorter direction.
    static glm::vec3 SmoothDampIndependentAxis(const glm::vec3& current, const glm::vec3& target,
                                               glm::vec3& currentVelocity, const glm::vec3& smoothTime);
    static glm::vec3 SmoothDampAngleIndependentAxis(const glm::vec3& current, const glm::vec3& target,
                                                    glm::vec3& currentVelocity, const glm::vec3& smoothTime);

    static glm::vec3 ExtractTranslationFromMatrix(const glm::mat4& matrix) { return glm::vec3(matrix[3]); }
};

} // namespace Zephrun
