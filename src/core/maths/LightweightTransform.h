/*
 * Holds a position and a rotation as plain values, so that a pose can be taken from an object or a
 * matrix, kept, and applied to an object later. Scale is not kept.
 */
#pragma once

#include "core/Platform.h"
#include "platform/maths/Rotations.h"
#include "platform/objects/Object.h"

namespace Zephrun {

// A pose in the world without an object.
struct LightweightTransform {
    LightweightTransform() = default;
    LightweightTransform(const glm::vec3& location, const glm::quat& orientation)
        : m_location(location), m_orientation(orientation) {}
    explicit LightweightTransform(const Object& object)
        : LightweightTransform(object.Position(), object.Rotation()) {}
    // Of a matrix that moves, turns and scales.
    explicit LightweightTransform(const glm::mat4& matrix)
        : LightweightTransform(glm::vec3(matrix[3]),
                               LookRotation(glm::vec3(matrix[2]), glm::vec3(matrix[1]))) {}

    void ApplyTo(Object& object) const { object.SetPose(m_location, m_orientation); }

    // The axes match the matrix constructor, which takes column 2 as forwards and column 1 as up.
    glm::vec3 Forwards() const { return m_orientation * glm::vec3(0, 0, 1); }
    glm::vec3 Right() const { return m_orientation * glm::vec3(1, 0, 0); }
    glm::vec3 Up() const { return m_orientation * glm::vec3(0, 1, 0); }

    glm::vec3 m_location{0};
    glm::quat m_orientation{0, 0, 0, 0};
};

} // namespace Zephrun
