#pragma once

#include "platform/objects/Object.h"

#include <optional>

namespace platform {

// Moves an object through the physics steps. Nothing pushes it: code says where it goes, and the colliders on
// the object and below it touch what lies on the way.
class Body : public Component {
    REFLECTED
public:
    // As the last physics step has left it, whatever the object shows between two steps.
    const glm::vec3& Position() const { return m_current.Position; }
    const glm::quat& Rotation() const { return m_current.Rotation; }

    // At once, without touching anything on the way. Ends a move that was asked for.
    void SetPosition(const glm::vec3& position);
    void SetRotation(const glm::quat& rotation);
    // In the next simulation, which follows the step calls; until then the body stands where it was.
    void MovePosition(const glm::vec3& position) { m_nextPosition = position; }
    void MoveRotation(const glm::quat& rotation) { m_nextRotation = rotation; }

    // Whether the object glides from the step before to the last one in the frames between.
    bool IsInterpolated() const { return m_isInterpolated; }
    void SetInterpolated(bool interpolated);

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
    // Of the last step.
    glm::vec3 Displacement() const { return m_current.Position - m_previous.Position; }

    bool m_isInterpolated = false;

    Pose m_current;
    Pose m_previous;                    // a step ago; the same after a placement
    Pose m_objectPose;                  // of the object, when this last read or wrote it
    bool m_hasInterpolatedPose = false; // so the object stands
    std::optional<glm::vec3> m_nextPosition;
    std::optional<glm::quat> m_nextRotation;
    std::uint32_t m_seenPoseVersion = 0; // the version of m_shown
};

} // namespace platform
