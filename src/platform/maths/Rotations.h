#pragma once

#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>

namespace platform {

// Rotations in game space: x right, y up, z forward. Angles are in degrees.

// Rotates around z first, then x, then y.
glm::quat FromEuler(const glm::vec3& degrees);
// Each angle is in 0..360.
glm::vec3 ToEuler(const glm::quat& rotation);

glm::quat FromAngleAxis(float degrees, const glm::vec3& axis);
struct AngleAxis {
    float Degrees; // 0..360
    glm::vec3 Axis;
};
AngleAxis ToAngleAxis(const glm::quat& rotation);

// Points z along the direction, with y as close to `up` as possible. A zero direction returns the identity.
glm::quat LookRotation(const glm::vec3& direction, const glm::vec3& up = {0, 1, 0});

// The unsigned angle between two rotations.
float AngleBetween(const glm::quat& a, const glm::quat& b);
// Both take the shortest path and clamp t to 0..1. Nlerp is cheaper, but rotates faster in the middle.
glm::quat Slerp(const glm::quat& from, const glm::quat& to, float t);
glm::quat Nlerp(const glm::quat& from, const glm::quat& to, float t);
// Rotates by at most `degrees`, without overshooting.
glm::quat TurnTowards(const glm::quat& from, const glm::quat& to, float degrees);

} // namespace platform
