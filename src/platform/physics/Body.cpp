#include "platform/physics/Body.h"

#include "platform/maths/Rotations.h"
#include "platform/physics/Physics.h"

namespace platform {

DESCRIBE(Body, Component, m_isInterpolated)

void Body::OnEnable() {
    NoteObject();
    m_now = m_before = m_shown;
    Physics::All().Bodies.push_back(this);
}

void Body::OnDisable() {
    m_before = m_now;
    m_nextPosition.reset();
    m_nextRotation.reset();
    std::erase(Physics::All().Bodies, this);
}

void Body::SetPosition(const glm::vec3& position) {
    FollowObject();
    m_nextPosition.reset();
    m_now.Position = m_before.Position = position;
    Show(m_now);
}

void Body::SetRotation(const glm::quat& rotation) {
    FollowObject();
    m_nextRotation.reset();
    m_now.Rotation = m_before.Rotation = rotation;
    Show(m_now);
}

void Body::SetInterpolated(bool interpolated) {
    m_isInterpolated = interpolated;
    if (!interpolated) ShowStep();
}

// An object tells of its next move only once its pose has been asked for.
void Body::NoteObject() {
    m_shown = {Owner().Position(), Owner().Rotation()};
    m_seenPose = Owner().PoseVersion();
}

// Who moves or turns the object itself places the body. What he leaves alone may stand between two steps.
void Body::FollowObject() {
    if (Owner().PoseVersion() == m_seenPose) return;
    const Pose shown = m_shown;
    NoteObject();
    if (m_shown.Position != shown.Position) m_now.Position = m_before.Position = m_shown.Position;
    if (m_shown.Rotation != shown.Rotation) m_now.Rotation = m_before.Rotation = m_shown.Rotation;
}

void Body::Show(const Pose& pose) {
    Owner().SetPose(pose.Position, pose.Rotation);
    NoteObject();
}

void Body::ShowStep() {
    FollowObject();
    if (m_isBetween) Show(m_now);
    m_isBetween = false;
}

void Body::ShowBetween(float part) {
    FollowObject();
    if (!m_isInterpolated || m_now == m_before) return;
    Show({glm::mix(m_before.Position, m_now.Position, part), Slerp(m_before.Rotation, m_now.Rotation, part)});
    m_isBetween = true;
}

void Body::Simulate() {
    FollowObject();
    m_before = m_now;
    if (m_nextPosition) m_now.Position = *m_nextPosition;
    if (m_nextRotation) m_now.Rotation = *m_nextRotation;
    m_nextPosition.reset();
    m_nextRotation.reset();
    if (m_now != m_before) Show(m_now);
}

} // namespace platform
