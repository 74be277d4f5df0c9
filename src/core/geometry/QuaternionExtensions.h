#pragma once

#include "platform/maths/Rotations.h"

#include <glm/mat4x4.hpp>

namespace Zephrun {

class QuaternionExtensions {
public:
    // The rotation that looks along the matrix's third column with its second one as up.
    static glm::quat ExtractRotationFromMatrix(const glm::mat4& matrix) {
        return platform::LookRotation(glm::vec3(matrix[2]), glm::vec3(matrix[1]));
    }
};

} // namespace Zephrun
