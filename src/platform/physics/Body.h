#pragma once

#include "platform/objects/Object.h"

#include <optional>

namespace platform {

// A kinematic body: code moves it, forces do not. During a physics step, the colliders in its object's
// subtree detect contacts along the whole movement.
class Body : public Component {
    REFLECTED
public:
    // The pose after the last physics step. The object itself may show an interpolated pose.
    const glm::vec3& Position() const { return m_current.Position; }
    const glm::quat& Rotation() const { return m_current.Rotation; }
    // The movement during the last step.
    glm::vec3 Displacement() const { return m_current.Position - m_previous.Position; }

    // These teleport the body, without contacts along the way, and cancel a pending move.
    void SetPosition(const glm::vec3& position);
    void SetRotation(const glm::quat& rotation);
    // Moves the body together with the rest of the world, by a matrix without scale. Unlike a teleport, this
    // does not interrupt the interpolation. It cancels a pending move.
    void Rebase(const glm::mat4& transform);
    // These move the body in the next simulation, which runs after the OnStep() hooks.
    // Until then its pose is unchanged.
    void MovePosition(const glm::vec3& position) { m_nextPosition = position; }
    void MoveRotation(const glm::quat& rotation) { m_nextRotation = rotation; }
    glm::vec3 NextPosition() const { return m_nextPosition.value_or(m_current.Position); }

    // Whether the object's pose is interpolated between the last two steps in each frame.
    bool isInterpolated() const { return m_isInterpolated; }
    void SetIsInterpolated(bool interpolated);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class Collider;
    friend class Physics;

    struct Pose {
        glm::vec3 Position{0};
        glm::quat Rotation{1, 0, 0, 0};
        bool operator==(const Pose&) const = default;
    };

    void ReadObjectPose();
    void SyncFromObject();
    void WriteObjectPose(const Pose& pose);
    void ApplyStepPose();
    void ApplyInterpolatedPose(float fraction);
    void Simulate();

    bool m_isInterpolated = false;

    Pose m_current;
    Pose m_previous;                    // one step ago; equals m_current after a teleport
    Pose m_objectPose;                  // the object's pose when it was last read or written
    bool m_hasInterpolatedPose = false; // the object shows a pose between two steps
    std::optional<glm::vec3> m_nextPosition;
    std::optional<glm::quat> m_nextRotation;
    std::uint32_t m_seenPoseVersion = 0; // the object's PoseVersion() for m_objectPose
};

} // namespace platform
