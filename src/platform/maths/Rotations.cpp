/*
 * Converts rotations between quaternions, Euler angles, angle and axis, and look directions, and
 * blends between them. The functions keep no state; ToEuler and the blending expect unit
 * quaternions, which the builders here return. Vectors too short to normalise lead to a fixed
 * fallback.
 */
#include "platform/maths/Rotations.h"

#include <algorithm>
#include <cmath>

namespace platform {
namespace {

constexpr glm::quat identity(1, 0, 0, 0);
constexpr float minSquaredLength = 1e-10f; // shorter vectors have no usable direction

// Tiny negative rounding errors must become 0, not 360.
float ToFullCircle(float radians) {
    const float degrees = glm::degrees(radians);
    // With this threshold -90 becomes 270, but -0.0005 becomes 0.
    return degrees < -0.001f ? degrees + 360 : std::max(degrees, 0.0f);
}

} // namespace

glm::quat FromEuler(const glm::vec3& degrees) {
    const glm::vec3 half = glm::radians(degrees) * 0.5f;
    const glm::quat x(std::cos(half.x), std::sin(half.x), 0, 0);
    const glm::quat y(std::cos(half.y), 0, std::sin(half.y), 0);
    const glm::quat z(std::cos(half.z), 0, 0, std::sin(half.z));
    // The rightmost factor acts on a vector first.
    return y * x * z;
}

glm::vec3 ToEuler(const glm::quat& rotation) {
    const glm::mat3 m = glm::mat3_cast(rotation); // m[column][row]
    // The y row of the matrix is (cos x sin z, cos x cos z, -sin x), so this length is cos x
    // without its sign, and x lies in -90..90 before it is wrapped.
    const float cosPitch = std::hypot(m[0][1], m[1][1]);
    const float x = std::atan2(-m[2][1], cosPitch);
    // Gimbal lock: y and z rotate around the same axis, so the whole angle is assigned to y.
    if (cosPitch < 1e-5f) return {ToFullCircle(x), ToFullCircle(std::atan2(-m[0][2], m[0][0])), 0};
    return {ToFullCircle(x), ToFullCircle(std::atan2(m[2][0], m[2][2])),
            ToFullCircle(std::atan2(m[0][1], m[1][1]))};
}

glm::quat FromAngleAxis(float degrees, const glm::vec3& axis) {
    if (glm::dot(axis, axis) < minSquaredLength) return identity;
    return glm::angleAxis(glm::radians(degrees), glm::normalize(axis));
}

AngleAxis ToAngleAxis(const glm::quat& rotation) {
    const glm::vec3 axis(rotation.x, rotation.y, rotation.z);
    const float length = glm::length(axis);
    if (length * length < minSquaredLength) return {0, {1, 0, 0}};
    // The length is not negative, so atan2 gives a half angle of 0 to 180 degrees: a w of -0.5
    // gives 120, and thus 240.
    return {glm::degrees(2 * std::atan2(length, rotation.w)), axis / length};
}

glm::quat LookRotation(const glm::vec3& direction, const glm::vec3& up) {
    if (glm::dot(direction, direction) < minSquaredLength) return identity;
    const glm::vec3 z = glm::normalize(direction);
    glm::vec3 x = glm::cross(up, z);
    // The cross product vanishes if the direction is parallel to `up`. World y then stands in, and
    // if that is parallel too, x is certain to be perpendicular.
    if (glm::dot(x, x) < minSquaredLength) x = glm::cross(glm::vec3(0, 1, 0), z);
    if (glm::dot(x, x) < minSquaredLength) x = {1, 0, 0};
    x = glm::normalize(x);
    return glm::normalize(glm::quat_cast(glm::mat3(x, glm::cross(z, x), z)));
}

float AngleBetween(const glm::quat& a, const glm::quat& b) {
    const glm::quat turn = glm::conjugate(a) * b;
    // A quaternion and its negative are the same rotation; dropping the sign of w picks the
    // smaller angle, at most 180.
    return glm::degrees(2 * std::atan2(std::hypot(turn.x, turn.y, turn.z), std::abs(turn.w)));
}

glm::quat Slerp(const glm::quat& from, const glm::quat& to, float t) {
    return glm::slerp(from, to, std::clamp(t, 0.0f, 1.0f));
}

glm::quat Nlerp(const glm::quat& from, const glm::quat& to, float t) {
    t = std::clamp(t, 0.0f, 1.0f);
    const float shorter = glm::dot(from, to) < 0 ? -1.0f : 1.0f;
    return glm::normalize(from * (1 - t) + to * (t * shorter));
}

glm::quat TurnTowards(const glm::quat& from, const glm::quat& to, float degrees) {
    const float angle = AngleBetween(from, to);
    // Rotations 90 degrees apart with a limit of 30 give a t of 1/3.
    return angle <= degrees ? to : Slerp(from, to, degrees / angle);
}

} // namespace platform
