// The states that the player does not start: spring jumps, automatic jumps, dash pads and the intro.

#include "runner/motion/MainTrackMovementController.h"

#include "content/abilities/Magnetizer.h"
#include "content/rings/LightWeightRingStreak.h"
#include "content/scoring/Dashing.h"
#include "content/scoring/Scoring.h"
#include "core/values/MathUtilities.h"
#include "platform/objects/Time.h"
#include "presentation/camera/CameraStateMachine.h"
#include "runner/character/Character.h"
#include "runner/input/SimpleGestureMonitor.h"
#include "runner/motion/MainTrackMovementControllerParameters.h"

namespace Zephrun {
namespace {

// A spring jump attracts the rings near its arc.
constexpr float springMagnetDistance = 2;
constexpr float springMagnetTime = 0.1f;
constexpr float springMagnetColumnWidth = 0.5f;

// An automatic jump takes off in this part of a piece.
constexpr float autoJumpFirstProgress = 0.25f;
constexpr float autoJumpLastProgress = 0.5f;
// The arc's height grows with the square of its time, so a runner that is slow after a revive takes off
// later.
constexpr float longestWallJumpTime = 1.3f;
constexpr float shortestWallJumpTime = 0.12f;
// A gap piece has its knots at its start, the near edge, the far edge and its end.
constexpr int farEdgeKnot = 2;

} // namespace

// --- Spring jump ---

void MainTrackMovementController::Enter_SpringJump() {
    const float height = m_parameters->m_springJumpArcHeight;
    m_springJumpStartPosition = m_character->CurrentPosition();
    // On the main track, the runner keeps a lane change that is in progress.
    if (m_trackRunner->TrackType() != Track::Type::Main)
        RejoinTrack(m_springJumpStartPosition, TrackPiece::Lane::Any);
    m_apexHeight = m_springJumpStartPosition.y + height;
    m_springJumpVeriticalSpeed =
        std::sqrt(2 * Gravity * m_parameters->m_springJumpGravityMultiplier * height);
    Animation().SetSpringToGround(true);
    CameraStateMachine::FollowRunner();
}

void MainTrackMovementController::Update_SpringJump() {
    glm::vec3 position = FollowTrackHorizontally();
    m_springJumpVeriticalSpeed -= Gravity * m_parameters->m_springJumpGravityMultiplier * Time::Delta();
    position.y += m_springJumpVeriticalSpeed * Time::Delta();
    if (m_springJumpVeriticalSpeed > 0) {
        const float risen = (position.y - m_springJumpStartPosition.y) / m_parameters->m_springJumpArcHeight;
        Animation().SetSpringJumpValue(std::clamp(risen, 0.0f, 1.0f));
    } else {
        DescendFromSpring(position);
    }
    CharacterBody().MovePosition(position);
    LightWeightRingStreak::MagnetizeRingsAheadAndBehindAtDistanceFromCharacter(
        position, springMagnetDistance, springMagnetTime, MagneticObject::All, m_character->Owner().Forward(),
        springMagnetColumnWidth);
}

void MainTrackMovementController::DescendFromSpring(glm::vec3& position) {
    const float drop = std::max(std::abs(m_apexHeight - m_trackRunner->Position().y), FloorContactDistance);
    Animation().SetSpringJumpValue(1 + std::abs(m_apexHeight - position.y) / drop);
    const FloorCheckResult floor = CheckForFloor(position);
    if (IsReached(floor)) {
        LandOnFloor(position);
    } else if (floor == FloorCheckResult::FallingIntoGap) {
        StayAboveGap(position);
        SetState(State::DeathFalling);
    }
}

void MainTrackMovementController::Exit_SpringJump() {
    Scoring::AddScore(Scoring::ScoreCriteria::Touchdown, 1);
    Animation().SetSpringJumpValue(0);
}

void MainTrackMovementController::UpdateInput_SpringJump() {
    UpdateInputSwitchLanes();
    if (SimpleGestureMonitor::Instance().SwipeDownDetected()) SlamIfPossible();
}

// --- Automatic jumps of a dashing or freshly revived runner ---

void MainTrackMovementController::UpdateAutoJump() {
    if (m_trackRunner->CurrentModifiedSpeed() == 0) return;
    if (!Dashing::IsDashing() && !m_character->Invincibility().JustRespawned) return;
    AutoJumpGap();
    AutoJumpStep();
}

const TrackPiece* MainTrackMovementController::FindGapToJump() const {
    const State state = CurrentState();
    // A spring jump needs no help unless it comes down in the gap.
    if (state == State::SpringJump && !m_stateMachine->HasPendingState()) return nullptr;

    const TrackPiece* piece = m_trackRunner->GetCurrentPiece();
    const float progress = m_trackRunner->SplineProgress();
    const bool isOnGround =
        state == State::Running || state == State::RailGrinding || state == State::RailGrindingLaneChanging;
    if (isOnGround && piece && piece->PieceType() == TrackPiece::Type::Gap &&
        (progress > autoJumpFirstProgress || m_trackRunner->isOverGap()) && progress < autoJumpLastProgress) {
        return piece;
    }
    if (m_trackRunner->IsTargetLaneCurrentPositionGap(m_trackRunner->GetTargetLane()))
        return m_trackRunner->GetTargetPiece();
    // In the first half of a lane change, the gap in the lane that is being left is still fatal.
    return m_trackRunner->isOverGap() ? piece : nullptr;
}

void MainTrackMovementController::AutoJumpGap() {
    const TrackPiece* piece = FindGapToJump();
    const BaseSpline* spline = piece ? piece->Spline() : nullptr;
    if (!spline || spline->KnotCount() <= farEdgeKnot) return;
    const glm::vec3 position = CharacterBody().NextPosition();
    const glm::vec3 toLanding = m_trackRunner->GetCurrentSegment()->Owner().DirectionToLocal(
        spline->GetKnotTransform(farEdgeKnot).m_location - position);
    if (toLanding.z <= 0) return;
    m_dashFixedJumpLength = toLanding.z;
    // This is 0 on the ground. A jump that starts in the air must still end on the track.
    m_dashFixedJumpHeight = m_trackRunner->Position().y - position.y;
    SetState(State::DashFixedJump);
}

// Jumps onto the next segment if it starts on a higher level, behind a wall.
void MainTrackMovementController::AutoJumpStep() {
    if (CurrentState() != State::Running || m_trackRunner->SplineProgress() <= autoJumpFirstProgress) return;
    const TrackSegment* segment = m_trackRunner->GetCurrentSegment();
    const TrackSegment* next = m_trackRunner->GetCurrentTrack()->GetNextSegment(segment);
    const TrackPiece::Lane lane = m_trackRunner->GetTargetLane();
    if (!next || next->TrackObstacles().empty() || next->DiffLevelWithPrevious(*segment, lane) >= 0) return;
    const glm::vec3 toLanding = next->Owner().DirectionToLocal(next->GetPiece(lane)->Owner().Position() -
                                                               CharacterBody().NextPosition());
    if (toLanding.z <= 0 || toLanding.z > m_trackRunner->CurrentModifiedSpeed() * longestWallJumpTime) return;
    m_dashFixedJumpLength = toLanding.z;
    m_dashFixedJumpHeight = toLanding.y;
    SetState(State::DashFixedJump);
}

void MainTrackMovementController::HopOntoFloor() {
    m_offset.y = 0;
    m_dashFixedJumpLength = 0;
    // The hop aims at the floor where it will end, because that may be a ramp.
    const float climb =
        m_trackRunner->Forward().y * m_trackRunner->CurrentModifiedSpeed() * shortestWallJumpTime;
    m_dashFixedJumpHeight = FloorHeight() + climb - CharacterBody().Position().y;
    SetState(State::DashFixedJump, true); // another one if the floor has risen since the last
}

void MainTrackMovementController::Enter_DashFixedJump() {
    const float gravity = Gravity * m_parameters->m_dashFixedJumpGravityMultiplier;
    const float time =
        std::max(m_dashFixedJumpLength / m_trackRunner->CurrentModifiedSpeed(), shortestWallJumpTime);
    m_dashFixedJumpTime = time;
    m_dashFixedJumpVeriticalSpeed = m_dashFixedJumpHeight / time + 0.5f * gravity * time;
    Animation().EnterJump();
}

void MainTrackMovementController::Update_DashFixedJump() {
    glm::vec3 position = FollowTrackHorizontally();
    const float gravity = Gravity * m_parameters->m_dashFixedJumpGravityMultiplier;
    // Exact, because in whole steps the arc would end half a unit too low.
    position.y += (m_dashFixedJumpVeriticalSpeed - 0.5f * gravity * Time::Delta()) * Time::Delta();
    m_dashFixedJumpVeriticalSpeed -= gravity * Time::Delta();
    m_dashFixedJumpTime -= Time::Delta();
    if (m_dashFixedJumpTime <= 0) {
        if (m_trackRunner->GroundAt(position.y - FloorHeight()) != Ground::Wall) {
            LandOnFloor(position);
        } else { // a lane change has taken the runner away from the level that the jump aimed at
            Animation().ExitJump();
            SetState(State::Falling);
        }
    }
    CharacterBody().MovePosition(position);
}

// --- Dash pad ---

void MainTrackMovementController::Enter_DashPadding() {
    m_dashpaddingPattern.Reset();
    CurlUp();
    // The runner jumped too late to clear the pad. The jump goes on from it.
    constexpr float lateJumpTime = 0.05f;
    if (m_stateMachine->getPreviousState() == State::Jumping && m_jumpPattern.GetTime() < lateJumpTime)
        SetState(State::Jumping);
}

void MainTrackMovementController::Update_DashPadding() {
    Update_Running();
    if (m_dashpaddingPattern.Finished()) UpdateLeaveRolling();
}

// The roll goes on through the obstacle's pieces. Unlike a dash, it scores no points for them.
void MainTrackMovementController::OnCollisionEnter_DashPadding(const CollisionData& collision) {
    TrackObstacle* obstacle = collision.m_collider->Owner().GetInAncestors<TrackObstacle>();
    if (!obstacle) return;
    obstacle->Kill(/*giveScore*/ false);
    Animation().TriggerObstacleSmashed();
}

// --- Intro ---

void MainTrackMovementController::Enter_PerformingIntro() {
    Animation().ExitJump();
    Animation().SetFall(0);
    Animation().TriggerIntro(m_shortIntro);
    m_speedingUpToFullRun = false;
}

void MainTrackMovementController::Update_PerformingIntro() {
    const LightweightTransform pose = CalculateVirtualTrackPosition();
    CharacterBody().MovePosition(pose.m_location);
    CharacterBody().MoveRotation(pose.m_orientation);
    if (m_speedingUpToFullRun && m_accelerationCurve.Finished()) SetState(State::Running);
}

float MainTrackMovementController::GetMovementMultiplier_PerformingIntro() const {
    const float progress = m_speedingUpToFullRun ? m_accelerationCurve.Evaluate() : 0;
    return MathUtilities::Lerp(m_parameters->m_introSpeedMultiplier, 1.0f, progress);
}

} // namespace Zephrun
