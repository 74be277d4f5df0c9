#pragma once

#include "core/Platform.h"

#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec3.hpp>

namespace Zephrun {

// A position and rotation without an object. The default is all zeros, which is not a valid rotation.
struct LightweightTransform {
    LightweightTransform() = default;
    explicit LightweightTransform(const Object& object);
    // Extracts the position and rotation from a translation-rotation-scale matrix.
    explicit LightweightTransform(const glm::mat4& matrix);
    LightweightTransform(const glm::vec3& pos, const glm::quat& rot) : m_location(pos), m_orientation(rot) {}

    glm::vec3 Forwards() const { return m_orientation * glm::vec3(0, 0, 1); }
    glm::vec3 Right() const { return m_orientation * glm::vec3(1, 0, 0); }
    glm::vec3 Up() const { return m_orientation * glm::vec3(0, 1, 0); }

    // `factor` is clamped to 0..1.
    static LightweightTransform Lerp(const LightweightTransform& from, const LightweightTransform& to,
                                     float factor);
    // Moves at most `maxPositionBlend` and rotates at most `maxRotation` degrees towards the target. With
    // `snapRotation`, the target's rotation is applied immediately.
    void SmoothTowards(const LightweightTransform& target, float maxPositionBlend, float maxRotation,
                       bool snapRotation);
    void ApplyTo(Object& object) const;

    glm::vec3 m_location{0};
    glm::quat m_orientation{0, 0, 0, 0};
};

} // namespace Zephrun
