/*
 * Waits until the runner is close, then carries the placeable along the track at the speeds of its
 * ladder. After a spawn, CopyMovement() takes over the template's settings and Initialize()
 * creates the TrackRunner, without which OnStep() does nothing. OnStep() then either checks the
 * distance or moves, and an enemy must also have its confirmation before the first move. Clear()
 * returns the component to its idle state for reuse.
 */
#include "track/segments/TrackMovable.h"

#include "content/placeables/Enemy.h"
#include "core/events/PQEventDispatch.h"
#include "platform/objects/Time.h"
#include "runner/character/Team.h"
#include "track/builder/TracksManager.h"
#include "track/segments/TrackPlaceable.h"

namespace Zephrun {

DESCRIBE(TrackMovable, Component, m_activationDistance, Event_ResetToOrigin)

void TrackMovable::OnCreate() {
    m_speedDescriptor = Get<Zephrun::SpeedDescriptor>();
    // Room for the prototype's speeds, so that a spawn does not allocate.
    if (m_speedDescriptor) m_speedDescriptor->m_speeds.reserve(4);
    m_placeable = Get<TrackPlaceable>();
    m_enemy = Get<Enemy>();
    m_rigidBody = Get<Body>();
    PQEventDispatch::RegisterInterest(EventNames::ResetToOrigin, this);
}

// On a template, OnCreate() never runs.
SpeedDescriptor* TrackMovable::SpeedDescriptor() const {
    return m_speedDescriptor ? m_speedDescriptor.Get() : Get<Zephrun::SpeedDescriptor>();
}

void TrackMovable::CopyMovement(const TrackMovable* prototype) {
    const Zephrun::SpeedDescriptor* ladder = prototype ? prototype->SpeedDescriptor() : nullptr;
    const bool canMove = ladder && m_speedDescriptor;
    // Set before the early return, so that a reused object does not stay enabled from an earlier
    // spawn.
    SetEnabled(canMove && prototype->IsEnabled());
    if (!canMove) return;
    // The ladder is filled before Initialize() passes it to the TrackRunner.
    m_speedDescriptor->CopySettings(*ladder);
    m_activationDistance = prototype->m_activationDistance;
    Initialize(TrackPiece::Lane::Any);
}

void TrackMovable::Initialize(TrackPiece::Lane lane) {
    m_active = false;
    m_previousSegment = nullptr;
    m_trackRunner.reset();
    // The object must already be parented below its track. Otherwise it is left without a
    // TrackRunner and stands still.
    Track* track = Owner().GetInAncestors<Track>(Object::Include::Inactive);
    if (!track) return;
    m_trackRunner.emplace(*track, m_placeable->m_lane, Owner().Position(), m_speedDescriptor.Get());
    m_trackRunner->RecalculatePosition(*track, Owner().Position(), lane);
}

void TrackMovable::Reset() {
    m_forceStop = false;
    // Undoes SetSpeedDescriptor(), which may have put another object's ladder here.
    m_speedDescriptor = Get<Zephrun::SpeedDescriptor>();
}

void TrackMovable::Clear() {
    m_trackRunner.reset();
    m_active = false;
    // The next spawn is far ahead, which must not count as moving away.
    m_isMovingAway = false;
    // No distance exceeds infinity, so the first comparison after a spawn gives false.
    m_squaredPreviousDistance = std::numeric_limits<float>::infinity();
    if (m_speedDescriptor) m_speedDescriptor->ResetProgress();
}

// The matrix is not needed, since the TrackRunner is placed anew from the object's own position.
void TrackMovable::Event_ResetToOrigin(const glm::mat4&) {
    if (Owner().IsActiveInHierarchy() && m_trackRunner)
        m_trackRunner->RecalculatePosition(Owner().Position());
}

void TrackMovable::OnStep() {
    const TracksManager* manager = TracksManager::Instance();
    const Character* character = Team::RunningCharacter();
    if (m_forceStop || !m_trackRunner || !manager || !manager->IsRunning() || !character) return;

    const glm::vec3 offset = Owner().Position() - character->CurrentPosition();
    const float squaredDistance = glm::dot(offset, offset);
    if (m_active) {
        // A confirmation is used up once moving, so the next activation of an enemy needs a new
        // one.
        m_haveConfirmation = false;
        if (character->MainTrackMovementController().IsDeadState()) return;
        Move();
    } else if (squaredDistance < m_activationDistance * m_activationDistance) {
        TryActivate();
    }
    // Uses the distance measured before Move(), so the object's own movement in this step shows up
    // in the next one.
    m_isMovingAway = squaredDistance > m_squaredPreviousDistance;
    m_squaredPreviousDistance = squaredDistance;
}

void TrackMovable::TryActivate() {
    // Called on each step in range until the confirmation arrives. The step after that, if still
    // in range, starts the movement.
    if (m_enemy && !m_haveConfirmation) return m_enemy->DistanceActivated();
    m_active = true;
    // The object may have been moved since Initialize(), so the TrackRunner starts from where it
    // is now.
    m_trackRunner->RecalculatePosition(*m_trackRunner->GetCurrentTrack(), Owner().Position(),
                                       TrackPiece::Lane::Any);
}

void TrackMovable::Move() {
    // Progress advances before Update(), so that the TrackRunner works with the speed of this
    // step.
    m_speedDescriptor->IncreaseProgress(Time::StepLength());
    m_trackRunner->Update();
    if (m_rigidBody)
        m_rigidBody->MovePosition(m_trackRunner->Position());
    else
        Owner().SetPosition(m_trackRunner->Position());
    TrackSegment* segment = m_trackRunner->GetCurrentSegment();
    // The proximity queries of Track search the lists of nearby segments, so a placeable must
    // change lists when it crosses a border. On the first move there is no previous segment, and
    // the current one is just recorded.
    if (segment && m_previousSegment && segment != m_previousSegment.Get()) {
        TrackSegment::TransferPlaceable(*m_previousSegment, *segment, *m_placeable);
    }
    m_previousSegment = segment;
}

} // namespace Zephrun
