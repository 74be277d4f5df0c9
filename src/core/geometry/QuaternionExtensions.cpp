#include "core/geometry/QuaternionExtensions.h"

#include "core/geometry/VectorText.h"
#include "platform/maths/Smoothing.h"

#include <array>

namespace Zephrun {

float QuaternionExtensions::SignedAngle(const glm::quat& A, const glm::quat& B, const glm::vec3& axis) {
    const platform::AngleAxis turn = platform::ToAngleAxis(B * glm::inverse(A));
    return platform::ShortestAngleDelta(0, glm::dot(turn.Axis, axis) < 0 ? -turn.Degrees : turn.Degrees);
}

std::optional<glm::quat> QuaternionExtensions::TryParse(std::string_view sQuaternion) {
    std::array<float, 4> parts;
    if (!ParseVectorText(sQuaternion, parts)) return {};
    return glm::quat(parts[3], parts[0], parts[1], parts[2]);
}

std::string QuaternionExtensions::ToDebugString(const glm::quat& q, int numDecimalPlaces) {
    return ToVectorText(std::array{q.x, q.y, q.z, q.w}, numDecimalPlaces);
}

} // namespace Zephrun
