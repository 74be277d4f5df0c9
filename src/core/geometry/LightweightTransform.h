#pragma once

#include "core/Platform.h"

#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec3.hpp>

namespace Zephrun {

// A pose without an object. A new one holds zeros only, which is no rotation yet.
struct LightweightTransform {
    LightweightTransform() = default;
    explicit LightweightTransform(const Object& object);
    // Of a matrix that moves, turns and scales.
    explicit LightweightTransform(const glm::mat4& matrix);
    LightweightTransform(const glm::vec3& pos, const glm::quat& rot) : m_location(pos), m_orientation(rot) {}

    glm::vec3 Forwards() const { return m_orientation * glm::vec3(0, 0, 1); }
    glm::vec3 Right() const { return m_orientation * glm::vec3(1, 0, 0); }
    glm::vec3 Up() const { return m_orientation * glm::vec3(0, 1, 0); }

    // `factor` is limited to 0..1.
    static LightweightTransform Lerp(const LightweightTransform& from, const LightweightTransform& to,
                                     float factor);
    // Moves and turns by at most so much and so many degrees. With `snapRotation` the target's rotation is
    // taken at once.
    void SmoothTowards(const LightweightTransform& target, float maxPositionBlend, float maxRotation,
                       bool snapRotation);
    void ApplyTo(Object& object) const;

    glm::vec3 m_location{0};
    glm::quat m_orientation{0, 0, 0, 0};
};

} // namespace Zephrun
