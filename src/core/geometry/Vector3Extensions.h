#pragma once

#include <optional>
#include <string>
#include <string_view>

#include <glm/mat4x4.hpp>
#include <glm/vec3.hpp>

namespace Zephrun {

class Vector3Extensions {
public:
    // `t` may lie beyond 0..1.
    static glm::vec3 LerpUnclamped(const glm::vec3& from, const glm::vec3& to, float t) {
        return from + (to - from) * t;
    }
    // Each axis by its own amount at most, and never beyond its target.
    static glm::vec3 MoveTowards(const glm::vec3& from, const glm::vec3& to, const glm::vec3& amount);
    // Damped steps by the frame's game time, with a smooth time for each axis. The second form takes angles
    // in degrees and turns the shorter way.
    static glm::vec3 SmoothDampIndependentAxis(const glm::vec3& current, const glm::vec3& target,
                                               glm::vec3& currentVelocity, const glm::vec3& smoothTime);
    static glm::vec3 SmoothDampAngleIndependentAxis(const glm::vec3& current, const glm::vec3& target,
                                                    glm::vec3& currentVelocity, const glm::vec3& smoothTime);

    static glm::vec3 ExtractTranslationFromMatrix(const glm::mat4& matrix) { return glm::vec3(matrix[3]); }
    static glm::vec3 ExtractScale(const glm::mat4& matrix);
    // A matrix that mirrors gives a negative x.
    static glm::vec3 ExtractScaleNegativeX(const glm::mat4& matrix);

    // In degrees, positive when the way from the reference to the other one turns with cross(normal,
    // reference).
    static float SignedVectorAngle(const glm::vec3& referenceVector, const glm::vec3& otherVector,
                                   const glm::vec3& normal);
    // The point's foot on the way from A to B, unless it lies before or behind it.
    static std::optional<glm::vec3> ProjectPointOnLine(const glm::vec3& vA, const glm::vec3& vB,
                                                       const glm::vec3& vPoint);

    // "(1, 2.5, 3)"
    static std::optional<glm::vec3> TryParse(std::string_view sVector);
    static std::string ToDebugString(const glm::vec3& v, int numDecimalPlaces);
};

} // namespace Zephrun
