#pragma once

#include "platform/maths/Rotations.h"

#include <optional>
#include <string>
#include <string_view>

#include <glm/mat4x4.hpp>

namespace Zephrun {

// Helpers that extract, compare, parse and format rotations.
class QuaternionExtensions {
public:
    // Uses the matrix's third column as forward and its second column as up.
    static glm::quat ExtractRotationFromMatrix(const glm::mat4& matrix) {
        return platform::LookRotation(glm::vec3(matrix[2]), glm::vec3(matrix[1]));
    }

    // Returns the angle from A to B in degrees, from -180 to 180. It is positive for a rotation around `axis`
    // and negative for the opposite direction.
    static float SignedAngle(const glm::quat& A, const glm::quat& B, const glm::vec3& axis);

    // The format is "(x, y, z, w)", such as "(0, 0, 0, 1)".
    static std::optional<glm::quat> TryParse(std::string_view sQuaternion);
    static std::string ToDebugString(const glm::quat& q, int numDecimalPlaces);
};

} // namespace Zephrun
