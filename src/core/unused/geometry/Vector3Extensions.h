#pragma once

#include "core/geometry/Vector3Extensions.h"
#include "platform/objects/Time.h"

#include <optional>
#include <string>
#include <string_view>

#include <glm/common.hpp>
#include <glm/vec2.hpp>

namespace Corvane {

// The studio library's vector helpers, which extend the game's class of the same name.
class Vector3Extensions : public Zephrun::Vector3Extensions {
public:
    static glm::vec2 xy(const glm::vec3& v) { return {v.x, v.y}; }
    static glm::vec2 xz(const glm::vec3& v) { return {v.x, v.z}; }
    static glm::vec2 yz(const glm::vec3& v) { return {v.y, v.z}; }
    static glm::vec2 yx(const glm::vec3& v) { return {v.y, v.x}; }
    static glm::vec2 zx(const glm::vec3& v) { return {v.z, v.x}; }
    static glm::vec2 zy(const glm::vec3& v) { return {v.z, v.y}; }
    static glm::vec3 XZ(const glm::vec3& v) { return {v.x, 0, v.z}; }
    static glm::vec3 Divide(const glm::vec3& a, const glm::vec3& b) { return a / b; }
    static glm::vec3 Abs(const glm::vec3& vec) { return glm::abs(vec); }

    // Moves each axis by at most its component of `amount`, without overshooting the target.
    static glm::vec3 MoveTowards(const glm::vec3& from, const glm::vec3& to, const glm::vec3& amount);
    // Unlike the game's versions, these skip an axis that is already at its target and keep its velocity.
    static glm::vec3 SmoothDampIndependentAxis(const glm::vec3& current, const glm::vec3& target,
                                               glm::vec3& currentVelocity, const glm::vec3& smoothTime);
    static glm::vec3 SmoothDampAngleIndependentAxis(const glm::vec3& current, const glm::vec3& target,
                                                    glm::vec3& currentVelocity, const glm::vec3& smoothTime,
                                                    float deltaTime = platform::Time::Delta());

    static glm::vec3 ExtractScale(const glm::mat4& matrix);
    // Negates x if the matrix is mirrored.
    static glm::vec3 ExtractScaleNegativeX(const glm::mat4& matrix);

    // Returns degrees, positive if `otherVector` is on the same side as cross(normal, referenceVector).
    static float SignedVectorAngle(const glm::vec3& referenceVector, const glm::vec3& otherVector,
                                   const glm::vec3& normal);
    // Moves the point to its projection onto the segment from A to B. Returns false and leaves the point if
    // the projection is outside the segment. A caller that knows the segment's length can pass it instead of
    // 0. If A equals B, the point becomes non-finite.
    static bool ProjectPointOnLine(const glm::vec3& vA, const glm::vec3& vB, glm::vec3& vPoint,
                                   float lineLength);

    // The format is "(1, 2.5, 3)".
    static std::optional<glm::vec3> TryParse(std::string_view sVector);
    static std::string ToDebugString(const glm::vec3& v, int numDecimalPlaces);
};

} // namespace Corvane
