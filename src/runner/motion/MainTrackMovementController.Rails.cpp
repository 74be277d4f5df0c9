// The states on rails: grinding, the hop to the next rail, and the jump from a spring up to the high rails.

#include "runner/motion/MainTrackMovementController.h"

#include "core/values/MathUtilities.h"
#include "presentation/world/LightingManager.h"
#include "runner/character/Character.h"
#include "runner/input/SimpleGestureMonitor.h"
#include "runner/motion/MainTrackMovementControllerParameters.h"
#include "track/builder/TracksManager.h"

namespace Zephrun {
namespace {

constexpr float laneChangeBeginning = 0.15f; // the first two physics steps of a lane change

} // namespace

// --- Grinding ---

void MainTrackMovementController::Enter_RailGrinding() {
    Animation().EnterRailGlide();
    Animation().ExitJump();
    Animation().SetFall(0);
}

// A gap does not stop a grinding character. A high rail ends where its lane has no piece; see
// UpdateInvalidState().
void MainTrackMovementController::Update_RailGrinding() {
    Body& body = CharacterBody();
    const LightweightTransform pose = CalculateVirtualTrackPosition();
    glm::vec3 position = pose.m_location;
    const FloorCheckResult floor = FollowFloor(position);
    if (floor == FloorCheckResult::AboveTrack)
        SetState(State::Falling);
    else if (floor == FloorCheckResult::OnTrack && m_trackRunner->LaneValid() && !m_character->isOnRails())
        SetState(State::Running);
    else if (m_trackRunner->ChangingLaneProgress() < laneChangeBeginning)
        SetState(State::RailGrindingLaneChanging); // the second of two swipes that came before the rails
    body.MovePosition(position);
    body.MoveRotation(pose.m_orientation);
}

void MainTrackMovementController::Exit_RailGrinding() {
    if (m_stateMachine->GetPendingState() != State::RailGrindingLaneChanging) Animation().ExitRailGlide();
}

void MainTrackMovementController::UpdateInput_RailGrinding() {
    if (UpdateInputSwitchLanes()) SetState(State::RailGrindingLaneChanging);
    if (SimpleGestureMonitor::Instance().IsJumpWanted()) JumpIfPossible();
}

// --- The hop ---

void MainTrackMovementController::Enter_RailGrindingLaneChanging() {
    Animation().TriggerRailsHop();
    Animation().ExitRailGlide();
    m_pendingInputDirection.reset();
    // The lane change may have begun before the rails.
    m_offset.y = CharacterBody().Position().y - HopHeight();
}

float MainTrackMovementController::HopHeight() const {
    const Zephrun::TrackRunner& runner = *m_trackRunner;
    const float progress = runner.ChangingLaneProgress();
    return MathUtilities::Lerp(runner.getLaneTransform(runner.GetCurrentLane()).m_location.y,
                               runner.getLaneTransform(runner.GetTargetLane()).m_location.y, progress) +
           m_parameters->m_railsLaneChangeJumpHeight.At(progress);
}

void MainTrackMovementController::Update_RailGrindingLaneChanging() {
    const LightweightTransform pose = CalculateVirtualTrackPosition();
    glm::vec3 position = pose.m_location;
    if (m_trackRunner->ChangingLanes()) {
        const float bodyHeight = CharacterBody().Position().y;
        position.y = HopHeight() + m_offset.y;
        if (m_trackRunner->GroundAt(bodyHeight - position.y) == Ground::Wall) { // the raised rail has ended
            SetState(State::Falling);
            position.y = bodyHeight;
        }
    } else if (m_trackRunner->LaneValid()) {
        const FloorCheckResult floor = FollowFloor(position);
        if (floor == FloorCheckResult::OnTrack)
            Land();
        else if (floor == FloorCheckResult::AboveTrack)
            SetState(State::Falling);
    }
    CharacterBody().MovePosition(position);
    CharacterBody().MoveRotation(pose.m_orientation);
}

void MainTrackMovementController::Exit_RailGrindingLaneChanging() {
    const std::optional<Direction> swiped = std::exchange(m_pendingInputDirection, std::nullopt);
    if (swiped && UpdateInputSwitchLanes(swiped)) SetState(State::RailGrindingLaneChanging, true);
    if (m_stateMachine->GetPendingState() != State::RailGrinding) Animation().ExitRailGlide();
}

void MainTrackMovementController::UpdateInput_RailGrindingLaneChanging() {
    const SimpleGestureMonitor& gestures = SimpleGestureMonitor::Instance();
    if (gestures.SwipeLeftDetected())
        m_pendingInputDirection = Direction::Left;
    else if (gestures.SwipeRightDetected())
        m_pendingInputDirection = Direction::Right;
}

// --- The jump to the high rails ---

void MainTrackMovementController::Enter_JumpingToRails() {
    m_jumpStartPosition = m_character->CurrentPosition();
    m_trackRunner->RecalculatePosition(*TracksManager::Instance()->GetTrack(Track::Type::Rails),
                                       m_jumpStartPosition, TrackPiece::Lane::Any);
    Animation().SetSpringToGround(false);
    Animation().GoingToRails();
    if (LightingManager* lighting = LightingManager::Instance()) lighting->SetCloudsActive(true);

    const float gravity = Gravity * m_parameters->m_jumpToRailsGravityMultiplier;
    const float drop = m_parameters->m_jumpToRailsArcHeightAboveRails;
    const float rise = std::max(m_trackRunner->Position().y - m_jumpStartPosition.y + drop, 0.0f);
    m_initialVeriticalSpeed = std::sqrt(2 * gravity * rise);
    m_apexTime = m_initialVeriticalSpeed / gravity;
    m_maxTime = m_apexTime + std::sqrt(2 * drop / gravity);
    m_character->EnterHighRails();
}

// The runner waits at the start of the rails, and the body flies towards it.
void MainTrackMovementController::Update_JumpingToRails() {
    const float gravity = Gravity * m_parameters->m_jumpToRailsGravityMultiplier;
    const float time = std::min(m_stateMachine->getTimeInState(), m_maxTime);
    glm::vec3 position = glm::mix(m_jumpStartPosition, m_trackRunner->Position(), time / m_maxTime);
    position.y = m_jumpStartPosition.y + time * (m_initialVeriticalSpeed - 0.5f * gravity * time);
    CharacterBody().MovePosition(position);

    Animation().SetSpringJumpValue(time <= m_apexTime ? time / m_apexTime
                                                      : 1 + (time - m_apexTime) / (m_maxTime - m_apexTime));
    if (m_stateMachine->getTimeInState() <= m_maxTime) return;
    Animation().TriggerLanding();
    SetState(State::RailGrinding);
}

void MainTrackMovementController::Exit_JumpingToRails() {
    Animation().EnterRailGlide();
    Animation().SetSpringJumpValue(0);
}

} // namespace Zephrun
