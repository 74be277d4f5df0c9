#pragma once

#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>

namespace platform {

// Rotations in the game's space: x right, y up, z forward. Angles are degrees.

// Euler angles: z turns first, then x, then y.
glm::quat FromEuler(const glm::vec3& degrees);
// Each in 0..360.
glm::vec3 ToEuler(const glm::quat& rotation);

glm::quat FromAngleAxis(float degrees, const glm::vec3& axis);
struct AngleAxis {
    float Degrees; // 0..360
    glm::vec3 Axis;
};
AngleAxis ToAngleAxis(const glm::quat& rotation);

// Turns z to the direction and y as near to the hint as that allows. No direction, no turn.
glm::quat LookRotation(const glm::vec3& direction, const glm::vec3& up = {0, 1, 0});

// The unsigned angle between two rotations.
float AngleBetween(const glm::quat& a, const glm::quat& b);
// Both go the shorter way, with t limited to 0..1. The blend is cheaper, but turns faster in its middle.
glm::quat Slerp(const glm::quat& from, const glm::quat& to, float t);
glm::quat Nlerp(const glm::quat& from, const glm::quat& to, float t);
// At most so far, and never beyond.
glm::quat TurnTowards(const glm::quat& from, const glm::quat& to, float degrees);

} // namespace platform
