// The everyday states: running, jumping, slamming, rolling and falling.

#include "runner/motion/MainTrackMovementController.h"

#include "content/placeables/Enemy.h"
#include "content/scoring/Dashing.h"
#include "core/events/PQEventDispatch.h"
#include "platform/maths/Rotations.h"
#include "platform/objects/Time.h"
#include "platform/physics/Collider.h"
#include "presentation/camera/CameraStateMachine.h"
#include "presentation/tutorial/FTUEManager.h"
#include "runner/character/Character.h"
#include "runner/input/SimpleGestureMonitor.h"
#include "runner/motion/MainTrackMovementControllerParameters.h"
#include "track/segments/TrackSettings.h"

namespace Zephrun {
namespace {

constexpr float headRayLength = 10;
constexpr float rollUnderArcDegrees = 90;
constexpr float fallingAnimationValue = 2;
constexpr float fallTurnPerSecond = 4;

// Returns the nearest obstacle that must be rolled under, in the segment and its two neighbours.
TrackObstacle* FindOverheadObstacle(const Character& runner, TrackSegment& segment,
                                    const glm::vec3& direction, float range, float& distance) {
    constexpr BitFlags32 overheadTypes = BitFlags32::SelectFlag(TrackObstacle::Type::Medium) |
                                         BitFlags32::SelectFlag(TrackObstacle::Type::High);
    return runner.TrackRunner()->GetCurrentTrack()->GetNearestObstacleInArc(
        segment, runner.CharacterRigidBody()->Position(), direction, rollUnderArcDegrees, range,
        runner.NextLane(), overheadTypes, distance);
}

} // namespace

// --- Running ---

void MainTrackMovementController::Enter_Running() {
    Animation().ExitJump();
    Animation().SetFall(0);
    SetJumpDetectorActive(false);
}

void MainTrackMovementController::Update_Running() {
    Body& body = CharacterBody();
    const LightweightTransform pose = CalculateVirtualTrackPosition();
    glm::vec3 position = pose.m_location;
    const FloorCheckResult floor = FollowFloor(position);
    if (floor == FloorCheckResult::AboveTrack)
        SetState(State::Falling);
    else if (floor == FloorCheckResult::FallingIntoGap)
        SetState(State::RunIntoGap);
    else if (floor == FloorCheckResult::OnTrack && m_trackRunner->LaneValid() && m_character->isOnRails())
        TriggerRailGrinding();
    body.MovePosition(position);
    body.MoveRotation(pose.m_orientation);
}

void MainTrackMovementController::UpdateInput_Running() {
    UpdateInputSwitchLanes();
    const SimpleGestureMonitor& gestures = SimpleGestureMonitor::Instance();
    if (gestures.IsJumpWanted())
        JumpIfPossible();
    else if (gestures.SwipeDownDetected())
        RollIfPossible();
}

// --- Jumping ---

void MainTrackMovementController::Enter_Jumping() {
    m_jumpPattern.Reset();
    m_previousJumpHeight = 0;
    m_jumpHeight = m_parameters->m_jumpHeight;
    m_jumpDirection = m_trackRunner->Up();
    Animation().EnterJump();
    SetJumpDetectorActive(true);
}

void MainTrackMovementController::Update_Jumping() {
    m_jumpPattern.Update();
    const float height = m_jumpPattern.Evaluate() * m_jumpHeight;
    const float rise = height - std::exchange(m_previousJumpHeight, height);
    Body& body = CharacterBody();
    glm::vec3 position = FollowTrackHorizontally();
    // A jump from a slope keeps its direction, whatever the track below does.
    const float climb = -glm::dot(position - body.Position(), m_jumpDirection) / m_jumpDirection.y;
    position.y += climb + m_jumpDirection.y * rise;

    const FloorCheckResult floor = CheckForFloor(position);
    const bool isUnderTrack = floor == FloorCheckResult::BelowTrack && m_trackRunner->MayPassUnderTrack();
    if (IsReached(floor) && !isUnderTrack)
        LandOnFloor(position);
    else if (m_jumpPattern.Finished())
        SetState(State::Falling);
    body.MovePosition(position);
    body.MoveRotation(FromAngleAxis(ToEuler(m_trackRunner->Orientation()).y, WorldUp));
}

void MainTrackMovementController::Exit_Jumping() {
    if (m_stateMachine->GetPendingState() != State::Falling) SetJumpDetectorActive(false);
    Animation().ExitJump();
}

void MainTrackMovementController::UpdateInput_Jumping() {
    UpdateInputSwitchLanes();
    if (SimpleGestureMonitor::Instance().SwipeDownDetected() && !m_character->isOnRails()) SlamIfPossible();
}

// An obstacle in front of the head is a crash. Otherwise the body has only clipped it, and falls over it. The
// front of a raised lane throws the body back instead, because it would end up inside the wall.
void MainTrackMovementController::OnCollisionEnter_Jumping(const CollisionData& collision) {
    const Object& head = m_character->HeadBone() ? *m_character->HeadBone() : m_character->Owner();
    const bool tripsForward = !IsWall(collision);
    if (collision.m_collider->IsHitByRay(head.Position(), m_character->Owner().Forward(), headRayLength))
        SetState(State::DeathRebounding);
    else if (m_parameters->m_replaceTripWithSofthit)
        m_character->TakeSoftHit(tripsForward);
    else
        TriggerDeathState(tripsForward);
}

// --- Slamming ---

void MainTrackMovementController::Enter_Slamming() {
    m_slamPattern.Reset();
    Animation().ExitJump();
    Animation().EnterRoll();
    Animation().TriggerSlam();
}

// While no roll is possible, the body lies on the track in this state, curled up, and lands again in every
// step.
void MainTrackMovementController::Update_Slamming() {
    m_slamPattern.Update();
    glm::vec3 position = FollowTrackHorizontally();
    position.y -= m_slamPattern.Evaluate() * Time::Delta();
    const FloorCheckResult floor = CheckForFloor(position);
    if (IsReached(floor) && StopAtFloor(position)) {
        m_character->TrackCollisionController().EnableRollingCollider();
        Animation().TriggerSlamEnd();
        RollIfPossible();
        PQEventDispatch::GenerateEvent(EventNames::OnGroundSlam);
    } else if (floor == FloorCheckResult::FallingIntoGap) {
        StayAboveGap(position);
        SetState(State::Falling);
    }
    CharacterBody().MovePosition(position);
}

// A jump also gets a runner up who lies on the track and waits for the roll.
void MainTrackMovementController::UpdateInput_Slamming() {
    UpdateInputSwitchLanes();
    const bool hasLanded = CheckForFloor(CharacterBody().Position()) == FloorCheckResult::OnTrack;
    if (hasLanded && SimpleGestureMonitor::Instance().IsJumpWanted()) JumpIfPossible();
}

void MainTrackMovementController::Exit_Slamming() {
    if (m_stateMachine->GetPendingState() == State::Rolling) return;
    Animation().ExitRoll();
    m_character->TrackCollisionController().EnableStandardCollider();
}

// --- Rolling ---

// A streak has few rolls and is followed by a cool-down, so that the runner cannot roll over enemies for
// ever. The player sees neither limit, so they must not stop a roll that would get the runner under an
// obstacle.
bool MainTrackMovementController::IsRollPossible() const {
    if (Dashing::IsDashing() || FTUEManager::RollDisabled()) return false;
    if (m_rollsInCurrentRollStreak < m_parameters->m_numRollsPerRollStreak &&
        m_rollStreakCoolDownTimer > m_parameters->m_minTimeBetweenRollStreaks)
        return true;
    TrackSegment* segment = m_trackRunner->GetCurrentSegment();
    if (!segment) return false;
    // At full speed, a roll can reach beyond the next segment.
    if (TrackSegment* next = m_trackRunner->GetCurrentTrack()->GetNextSegment(segment)) segment = next;
    const float range =
        m_trackRunner->CurrentSpeed() * m_rollingPattern.GetDuration() + RollUnderAssistRange();
    float distance = 0;
    return FindOverheadObstacle(*m_character, *segment, m_character->Owner().Forward(), range, distance);
}

void MainTrackMovementController::Enter_Rolling() {
    m_rollingPattern.Reset();
    m_rollUnderAssistObstacle = nullptr;
    // Before the rolling flag is set, so that the handlers can tell a new roll from a continued one.
    PQEventDispatch::GenerateEvent(EventNames::OnEnterRoll);
    CurlUp();
}

void MainTrackMovementController::CurlUp() {
    if (m_isRolling)
        Animation().TriggerRollPFX();
    else
        Animation().EnterRoll();
    Animation().SetFall(0);
    m_character->TrackCollisionController().EnableRollingCollider();
    m_isRolling = true;
    ++m_rollsInCurrentRollStreak;
}

void MainTrackMovementController::Update_Rolling() {
    Update_Running();
    m_rollingPattern.Update();
    if (m_rollingPattern.Finished()) UpdateLeaveRolling();
}

void MainTrackMovementController::Exit_Rolling() {
    Animation().ExitRoll();
    m_character->TrackCollisionController().EnableStandardCollider();
    m_isRolling = false;
    if (std::exchange(m_rollsInCurrentRollStreak, 0) > 1) m_rollStreakCoolDownTimer = 0;
    m_vulnerableToEnemysGracePeriodTimer = m_parameters->m_rollEnemyInvulnerabilityGraceTime;
}

void MainTrackMovementController::UpdateInput_Rolling() {
    UpdateInputSwitchLanes();
    const SimpleGestureMonitor& gestures = SimpleGestureMonitor::Instance();
    if (gestures.IsJumpWanted()) JumpIfPossible();
    if (!gestures.SwipeDownDetected()) return;
    if (m_stateMachine->GetPendingState() == State::Running)
        RollIfPossible(); // the last roll has just ended
    else if (IsRollPossible())
        Enter_Rolling();
}

// The roll goes on while there is something to roll under, so that the runner does not stand up into it.
void MainTrackMovementController::UpdateLeaveRolling() {
    // A new lane has its own obstacles.
    const bool isNewLane = m_trackRunner->ChangingLanes() || m_trackRunner->ChangingLanesComplete();
    if (m_rollUnderAssistObstacle && !isNewLane) {
        if (HasPassed(*m_rollUnderAssistObstacle)) SetState(State::Running);
        return;
    }
    const glm::vec3 forward = m_character->Owner().Forward();
    Object* obstacle = GetClosestObjectToRollUnder(forward, rollUnderArcDegrees);
    if (!obstacle) obstacle = GetClosestObjectToRollUnder(-forward, rollUnderArcDegrees);
    m_rollUnderAssistObstacle = obstacle;
    if (!obstacle || (isNewLane && HasPassed(*obstacle))) SetState(State::Running);
}

bool MainTrackMovementController::HasPassed(const Object& obstacle) const {
    const glm::vec3 offset = obstacle.Position() - CharacterBody().Position();
    const float distanceAhead = glm::dot(offset, m_character->Owner().Forward());
    // A dash pad keeps the obstacle of an earlier roll, which its pool may have reused far ahead.
    if (distanceAhead > RollUnderAssistRange()) return true;
    // Only the distance along the track counts, because a wide obstacle may be centred on another lane.
    return distanceAhead < -TrackSettings::GridSize / 2;
}

float MainTrackMovementController::RollUnderAssistRange() const {
    return m_trackRunner->CurrentSpeed() * m_parameters->m_rollUnderAssistTime;
}

Object* MainTrackMovementController::GetClosestObjectToRollUnder(const glm::vec3& direction,
                                                                 float angle) const {
    TrackSegment* segment = m_trackRunner->GetCurrentSegment();
    if (!segment) return nullptr;
    const float range = RollUnderAssistRange();
    float obstacleDistance = 0;
    TrackObstacle* obstacle =
        FindOverheadObstacle(*m_character, *segment, direction, range, obstacleDistance);
    const Enemy::Closest bee = Enemy::GetClosestEnemyOfTypeInArc(
        CharacterBody().Position(), direction, angle, range, Enemy::Kind::Bee, m_character->NextLane());
    if (bee.Found && (!obstacle || bee.Distance < obstacleDistance)) return &bee.Found->Owner();
    return obstacle ? &obstacle->Owner() : nullptr;
}

// --- Falling ---

void MainTrackMovementController::Enter_Falling() {
    m_wasAboveTrack = false;
    m_fallingVelocity = 0;
    Animation().SetFall(fallingAnimationValue);
}

void MainTrackMovementController::Update_Falling() {
    Body& body = CharacterBody();
    glm::vec3 position = FollowTrackHorizontally();
    m_fallingVelocity -= m_parameters->m_fallingAcceleration * Time::Delta();
    position.y += m_fallingVelocity * Time::Delta();

    const FloorCheckResult floor = CheckForFloor(position);
    if (floor == FloorCheckResult::AboveTrack)
        m_wasAboveTrack = true;
    else
        EndFall(floor, position);

    body.MovePosition(position);
    body.MoveRotation(
        Nlerp(body.Rotation(), LookRotation(m_trackRunner->Forward()), Time::Delta() * fallTurnPerSecond));
}

void MainTrackMovementController::EndFall(FloorCheckResult floor, glm::vec3& position) {
    const bool canLandFromBelow = m_wasAboveTrack || m_character->IsDebugInvincible() || Dashing::IsDashing();
    if (floor == FloorCheckResult::OnTrack || (IsReached(floor) && canLandFromBelow)) {
        LandOnFloor(position);
    } else if (m_trackRunner->TrackType() == Track::Type::Main) {
        StayAboveGap(position);
        SetState(State::DeathFalling);
    } else {
        RejoinTrack(position, m_trackRunner->GetCurrentLane());
    }
    if (CameraStateMachine::IsInState(CameraStates::GrapplexFollowing)) CameraStateMachine::FollowRunner();
}

void MainTrackMovementController::Exit_Falling() { SetJumpDetectorActive(false); }

} // namespace Zephrun
