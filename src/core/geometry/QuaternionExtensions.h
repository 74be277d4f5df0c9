#pragma once

#include "platform/maths/Rotations.h"

#include <optional>
#include <string>
#include <string_view>

#include <glm/mat4x4.hpp>

namespace Zephrun {

class QuaternionExtensions {
public:
    // The rotation that looks along the matrix's third column with its second one as up.
    static glm::quat ExtractRotationFromMatrix(const glm::mat4& matrix) {
        return platform::LookRotation(glm::vec3(matrix[2]), glm::vec3(matrix[1]));
    }

    // How far B is turned against A, in degrees up to 180: negative when it turns against the axis.
    static float SignedAngle(const glm::quat& A, const glm::quat& B, const glm::vec3& axis);

    // "(0, 0, 0, 1)": x, y, z, w
    static std::optional<glm::quat> TryParse(std::string_view sQuaternion);
    static std::string ToDebugString(const glm::quat& q, int numDecimalPlaces);
};

} // namespace Zephrun
