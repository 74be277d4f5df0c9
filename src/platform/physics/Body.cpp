#include "platform/physics/Body.h"

#include "platform/maths/Rotations.h"
#include "platform/physics/Physics.h"

namespace platform {

DESCRIBE(Body, Component, isInterpolated, SetIsInterpolated, m_isInterpolated)

void Body::OnEnable() {
    ReadObjectPose();
    m_current = m_previous = m_objectPose;
    Physics::All().Bodies.push_back(this);
}

void Body::OnDisable() {
    m_previous = m_current;
    m_nextPosition.reset();
    m_nextRotation.reset();
    std::erase(Physics::All().Bodies, this);
}

void Body::SetPosition(const glm::vec3& position) {
    SyncFromObject();
    m_nextPosition.reset();
    m_current.Position = m_previous.Position = position;
    WriteObjectPose(m_current);
}

void Body::SetRotation(const glm::quat& rotation) {
    SyncFromObject();
    m_nextRotation.reset();
    m_current.Rotation = m_previous.Rotation = rotation;
    WriteObjectPose(m_current);
}

void Body::Rebase(const glm::mat4& transform) {
    SyncFromObject();
    m_nextPosition.reset();
    m_nextRotation.reset();
    const auto moved = [&](const Pose& pose) {
        return Pose{transform * glm::vec4(pose.Position, 1), glm::quat_cast(transform) * pose.Rotation};
    };
    m_current = moved(m_current);
    m_previous = moved(m_previous);
    WriteObjectPose(moved(m_objectPose));
}

void Body::SetIsInterpolated(bool interpolated) {
    m_isInterpolated = interpolated;
    if (!interpolated) ApplyStepPose();
}

// The pose must be read here: an object only detects its parent's next move after its world
// pose has been read.
void Body::ReadObjectPose() {
    m_objectPose = {Owner().Position(), Owner().Rotation()};
    m_seenPoseVersion = Owner().PoseVersion();
}

// Moving or rotating the object directly teleports its body. Only the changed part is taken over, because the
// other part may be an interpolated value.
void Body::SyncFromObject() {
    if (Owner().PoseVersion() == m_seenPoseVersion) return;
    const Pose oldPose = m_objectPose;
    ReadObjectPose();
    if (m_objectPose.Position != oldPose.Position)
        m_current.Position = m_previous.Position = m_objectPose.Position;
    if (m_objectPose.Rotation != oldPose.Rotation)
        m_current.Rotation = m_previous.Rotation = m_objectPose.Rotation;
}

void Body::WriteObjectPose(const Pose& pose) {
    Owner().SetPose(pose.Position, pose.Rotation);
    ReadObjectPose();
}

void Body::ApplyStepPose() {
    SyncFromObject();
    if (m_hasInterpolatedPose) WriteObjectPose(m_current);
    m_hasInterpolatedPose = false;
}

void Body::ApplyInterpolatedPose(float fraction) {
    SyncFromObject();
    if (!m_isInterpolated || m_current == m_previous) return;
    WriteObjectPose({glm::mix(m_previous.Position, m_current.Position, fraction),
                     Slerp(m_previous.Rotation, m_current.Rotation, fraction)});
    m_hasInterpolatedPose = true;
}

void Body::Simulate() {
    SyncFromObject();
    m_previous = m_current;
    if (m_nextPosition) m_current.Position = *m_nextPosition;
    if (m_nextRotation) m_current.Rotation = *m_nextRotation;
    m_nextPosition.reset();
    m_nextRotation.reset();
    if (m_current != m_previous) WriteObjectPose(m_current);
}

} // namespace platform
