#pragma once

#include "core/geometry/Vector3Extensions.h"
#include "platform/objects/Time.h"

#include <optional>
#include <string>
#include <string_view>

#include <glm/common.hpp>
#include <glm/vec2.hpp>

namespace Corvane {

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

    // Each axis by its own amount at most, and never beyond its target.
    static glm::vec3 MoveTowards(const glm::vec3& from, const glm::vec3& to, const glm::vec3& amount);
    // Unlike the game's own, these leave an axis that stands at its target there, with its velocity.
    static glm::vec3 SmoothDampIndependentAxis(const glm::vec3& current, const glm::vec3& target,
                                               glm::vec3& currentVelocity, const glm::vec3& smoothTime);
    static glm::vec3 SmoothDampAngleIndependentAxis(const glm::vec3& current, const glm::vec3& target,
                                                    glm::vec3& currentVelocity, const glm::vec3& smoothTime,
                                                    float deltaTime = platform::Time::Delta());

    static glm::vec3 ExtractScale(const glm::mat4& matrix);
    // A matrix that mirrors gives a negative x.
    static glm::vec3 ExtractScaleNegativeX(const glm::mat4& matrix);

    // In degrees; positive when the other one lies on the side of cross(normal, referenceVector).
    static float SignedVectorAngle(const glm::vec3& referenceVector, const glm::vec3& otherVector,
                                   const glm::vec3& normal);
    // The point's foot on the way from A to B, unless it lies before or behind it.
    static std::optional<glm::vec3> ProjectPointOnLine(const glm::vec3& vA, const glm::vec3& vB,
                                                       const glm::vec3& vPoint);

    // "(1, 2.5, 3)"
    static std::optional<glm::vec3> TryParse(std::string_view sVector);
    static std::string ToDebugString(const glm::vec3& v, int numDecimalPlaces);
};

} // namespace Corvane
