#include "core/unused/geometry/Vector3Extensions.h"

#include "core/geometry/VectorText.h"
#include "platform/maths/Smoothing.h"

#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>
#include <glm/vector_relational.hpp>

namespace Corvane {

namespace {

glm::vec3 DampDifferingAxes(decltype(platform::SmoothDamp) step, glm::vec3 current, const glm::vec3& target,
                            glm::vec3& velocity, const glm::vec3& smoothTime, float deltaTime) {
    for (int i = 0; i < 3; ++i) {
        if (current[i] != target[i])
            current[i] = step(current[i], target[i], velocity[i], smoothTime[i], deltaTime);
    }
    return current;
}

} // namespace

glm::vec3 Vector3Extensions::SmoothDampIndependentAxis(const glm::vec3& current, const glm::vec3& target,
                                                       glm::vec3& currentVelocity,
                                                       const glm::vec3& smoothTime) {
    return DampDifferingAxes(platform::SmoothDamp, current, target, currentVelocity, smoothTime,
                             platform::Time::Delta());
}

glm::vec3 Vector3Extensions::SmoothDampAngleIndependentAxis(const glm::vec3& current, const glm::vec3& target,
                                                            glm::vec3& currentVelocity,
                                                            const glm::vec3& smoothTime, float deltaTime) {
    return DampDifferingAxes(platform::SmoothDampAngle, current, target, currentVelocity, smoothTime,
                             deltaTime);
}

glm::vec3 Vector3Extensions::MoveTowards(const glm::vec3& from, const glm::vec3& to,
                                         const glm::vec3& amount) {
    const glm::vec3 offset = to - from;
    return glm::mix(from + glm::clamp(offset, -amount, amount), to,
                    glm::lessThanEqual(glm::abs(offset), amount)); // exactly the target once it is in reach
}

glm::vec3 Vector3Extensions::ExtractScale(const glm::mat4& matrix) {
    return {glm::length(matrix[0]), glm::length(matrix[1]), glm::length(matrix[2])};
}

glm::vec3 Vector3Extensions::ExtractScaleNegativeX(const glm::mat4& matrix) {
    const glm::vec3 scale = ExtractScale(matrix);
    const bool isMirrored = glm::determinant(glm::mat3(matrix)) < 0;
    return {isMirrored ? -scale.x : scale.x, scale.y, scale.z};
}

float Vector3Extensions::SignedVectorAngle(const glm::vec3& referenceVector, const glm::vec3& otherVector,
                                           const glm::vec3& normal) {
    const glm::vec3 turn = glm::cross(referenceVector, otherVector);
    const float angle = glm::degrees(std::atan2(glm::length(turn), glm::dot(referenceVector, otherVector)));
    return glm::dot(glm::cross(normal, referenceVector), otherVector) < 0 ? -angle : angle;
}

bool Vector3Extensions::ProjectPointOnLine(const glm::vec3& vA, const glm::vec3& vB, glm::vec3& vPoint,
                                           float lineLength) {
    const glm::vec3 segment = vB - vA;
    if (lineLength == 0) lineLength = glm::length(segment);
    const glm::vec3 direction = segment / lineLength;
    const float distance = glm::dot(direction, vPoint - vA);
    if (distance < 0 || distance > lineLength) return false;
    vPoint = vA + direction * distance;
    return true;
}

std::optional<glm::vec3> Vector3Extensions::TryParse(std::string_view sVector) {
    glm::vec3 vector;
    return Zephrun::ParseVectorText(sVector, {&vector.x, 3}) ? std::optional(vector) : std::nullopt;
}

std::string Vector3Extensions::ToDebugString(const glm::vec3& v, int numDecimalPlaces) {
    return Zephrun::ToVectorText({&v.x, 3}, numDecimalPlaces);
}

} // namespace Corvane
