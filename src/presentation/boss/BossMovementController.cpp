#include "presentation/boss/BossMovementController.h"

#include "core/events/PQEventDispatch.h"
#include "core/geometry/Vector3Extensions.h"
#include "platform/maths/Rotations.h"
#include "platform/objects/Time.h"
#include "platform/physics/Body.h"
#include "runner/character/Team.h"
#include "track/builder/TracksManager.h"
#include "track/supply/TrackResourcesManager.h"

DESCRIBE_ENUM(Zephrun::BossMovementController::LookAt, MovementDirection, CurrentCharacter)

namespace Zephrun {

DESCRIBE(BossMovementController, Component, m_pullFactor, m_airResistance, Event_ResetToOrigin,
         Event_OnRevive)

void BossMovementController::OnCreate() {
    m_rigidbody = Get<Body>();
    PQEventDispatch::RegisterInterest(EventNames::ResetToOrigin, this);
    PQEventDispatch::RegisterInterest(EventNames::OnRevive, this);
}

void BossMovementController::OnEnable() {
    Track& track = *TracksManager::Instance()->GetTrack(Track::Type::Main);
    m_trackRunner.emplace(track, TrackPiece::Lane::Middle, glm::vec3(0),
                          TrackResourcesManager::Instance()->GetSpeedDescriptor(), Curve(), Curve(), 0.0f);
    m_recalculateSplinePosition = true;
}

void BossMovementController::MoveTo(float splineOffsetFromCharacter, const glm::vec3& offsetFromSpline,
                                    float movementSpeed) {
    m_targetSplineOffsetFromCharacter = splineOffsetFromCharacter;
    m_targetOffsetFromSpline = offsetFromSpline;
    m_targetMovementSpeed = movementSpeed;
}

void BossMovementController::MoveToImmediate(float splineOffsetFromCharacter,
                                             const glm::vec3& offsetFromSpline) {
    MoveTo(splineOffsetFromCharacter, offsetFromSpline, 0);
    m_immediatelyMoveTo = true;
}

bool BossMovementController::IsAtDestination(float delta) const {
    if (!m_trackRunner) return false;
    const glm::vec3 gap = m_trackRunner->Position() + m_targetOffsetFromSpline - m_virtualPositon;
    return glm::dot(gap, gap) <= delta * delta;
}

// The body follows the runner, so both are equally far from their last physics step.
glm::vec3 BossMovementController::VisibleRunnerPosition() const {
    return m_trackRunner->Position() + Owner().Position() - m_rigidbody->Position();
}

void BossMovementController::OnStep() {
    Character* character = Team::RunningCharacter();
    if (!character) return;
    const glm::vec3 characterPosition = character->CharacterRigidBody()->Position();
    // On springs and side tracks, the character's speed is not that of a track runner.
    constexpr float largestDrift = 2;
    const float ahead = m_trackRunner->Position().z - characterPosition.z;
    if (m_recalculateSplinePosition || m_targetSplineOffsetFromCharacter != m_currentSplineOffsetFromVelko ||
        std::abs(ahead - m_targetSplineOffsetFromCharacter) > largestDrift)
        PlaceRunner(characterPosition);

    const glm::vec3 before = m_trackRunner->Position();
    m_trackRunner->Update(character->MainTrackMovementController().SpeedMultiplier());
    const glm::vec3 target = m_trackRunner->Position() + m_targetOffsetFromSpline;
    const glm::vec3 movement = std::exchange(m_immediatelyMoveTo, false)
                                   ? Teleport(target)
                                   : Follow(target, m_trackRunner->Position() - before);
    Turn(movement, characterPosition);
}

void BossMovementController::PlaceRunner(const glm::vec3& characterPosition) {
    m_trackRunner->RecalculatePosition(characterPosition +
                                       glm::vec3(0, 0, m_targetSplineOffsetFromCharacter));
    m_currentSplineOffsetFromVelko = m_targetSplineOffsetFromCharacter;
    m_recalculateSplinePosition = false;
}

glm::vec3 BossMovementController::Teleport(const glm::vec3& target) {
    m_rigidbody->SetPosition(target);
    m_virtualPositon = target;
    m_velocity = 0;
    return glm::vec3(0);
}

glm::vec3 BossMovementController::Follow(const glm::vec3& target, const glm::vec3& travelled) {
    // The runner's own movement in this step does not count as a gap.
    glm::vec3 gap = m_virtualPositon - target + glm::vec3(travelled.x, 0, travelled.z);
    const float distance = glm::length(gap);
    const float step = m_targetMovementSpeed * Time::Delta();
    gap *= distance > step ? 1 - step / distance : 0;
    m_virtualPositon = target + gap;

    const glm::vec3 position = m_rigidbody->Position();
    const glm::vec3 movement = m_virtualPositon - position;
    m_velocity += movement.y * m_pullFactor - m_velocity * m_airResistance;
    m_rigidbody->MovePosition(
        {m_virtualPositon.x, position.y + m_velocity * Time::Delta(), m_virtualPositon.z});
    return movement;
}

void BossMovementController::Turn(const glm::vec3& movement, const glm::vec3& characterPosition) {
    const bool facesCharacter = m_lookAtDirection == LookAt::CurrentCharacter;
    m_rigidbody->MoveRotation(
        LookRotation(facesCharacter ? characterPosition - m_rigidbody->Position() : movement));
}

void BossMovementController::Event_ResetToOrigin(const glm::mat4& resetTransform) {
    m_rigidbody->Rebase(resetTransform);
    m_virtualPositon += Vector3Extensions::ExtractTranslationFromMatrix(resetTransform);
    // The boss may still be on its way to the runner, so each keeps its own position.
    if (m_trackRunner)
        m_trackRunner->RecalculatePosition(resetTransform * glm::vec4(m_trackRunner->Position(), 1));
}

} // namespace Zephrun
