#include "runner/motion/MainTrackMovementController.h"

#include "content/scoring/Dashing.h"
#include "core/geometry/QuaternionExtensions.h"
#include "core/geometry/Vector3Extensions.h"
#include "core/log/PQOutput.h"
#include "platform/objects/Time.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerStats.h"
#include "runner/animation/CharacterAnimationEvents.h"
#include "runner/character/CharacterDefaultParameters.h"
#include "runner/character/Team.h"
#include "runner/collision/JumpDetectionController.h"
#include "runner/input/SimpleGestureMonitor.h"
#include "track/builder/TracksManager.h"

DESCRIBE_STATES(Zephrun::MainTrackMovementController::State, Running, Jumping, Slamming, Rolling, Falling,
                DeathRebounding, DeathTrip, DeathLayingOnTrack, DeathFalling, RailGrinding,
                RailGrindingLaneChanging, JumpingToRails, SpringJump, DecideResurrection, Resurrecting,
                AnimatedResurrecting, DashFixedJump, JumpingToGrapplex, PerformingIntro, DashPadding,
                RunIntoGap)

namespace Zephrun {

// clang-format off
DESCRIBE_RECORD(MainTrackMovementController,
    Enter_Running, Update_Running, UpdateInput_Running, OnCollisionEnter_Running,
    Enter_Jumping, Update_Jumping, Exit_Jumping, UpdateInput_Jumping, OnCollisionEnter_Jumping,
        isVulnerableToEnemies_Jumping,
    Enter_Slamming, Update_Slamming, Exit_Slamming, UpdateInput_Slamming, OnCollisionEnter_Slamming,
        isVulnerableToEnemies_Slamming,
    Enter_Rolling, Update_Rolling, Exit_Rolling, UpdateInput_Rolling, OnCollisionEnter_Rolling,
        GetMovementMultiplier_Rolling, isVulnerableToEnemies_Rolling,
    Enter_Falling, Update_Falling, Exit_Falling, UpdateInput_Falling, OnCollisionEnter_Falling,
        isVulnerableToEnemies_Falling,
    Enter_RailGrinding, Update_RailGrinding, Exit_RailGrinding, UpdateInput_RailGrinding,
    Enter_RailGrindingLaneChanging, Update_RailGrindingLaneChanging, Exit_RailGrindingLaneChanging,
        UpdateInput_RailGrindingLaneChanging,
    Enter_JumpingToRails, Update_JumpingToRails, Exit_JumpingToRails, UpdateInput_JumpingToRails,
        GetMovementMultiplier_JumpingToRails,
    Enter_SpringJump, Update_SpringJump, Exit_SpringJump, UpdateInput_SpringJump,
    Enter_DashFixedJump, Update_DashFixedJump,
    Enter_DashPadding, Update_DashPadding, Exit_DashPadding, UpdateInput_DashPadding,
        OnCollisionEnter_DashPadding, isVulnerableToEnemies_DashPadding,
    Enter_PerformingIntro, Update_PerformingIntro, OnCollisionEnter_PerformingIntro,
        GetMovementMultiplier_PerformingIntro,
    Enter_JumpingToGrapplex, Update_JumpingToGrapplex, Exit_JumpingToGrapplex,
    Enter_DeathRebounding, Update_DeathRebounding, GetMovementMultiplier_DeathRebounding,
    Enter_DeathTrip, Update_DeathTrip, GetMovementMultiplier_DeathTrip,
    Enter_DeathLayingOnTrack, Update_DeathLayingOnTrack, GetMovementMultiplier_DeathLayingOnTrack,
    Enter_DeathFalling, Update_DeathFalling, GetMovementMultiplier_DeathFalling,
    Enter_RunIntoGap, Update_RunIntoGap, GetMovementMultiplier_RunIntoGap,
    Enter_DecideResurrection, GetMovementMultiplier_DecideResurrection,
    Update_Resurrecting, Exit_Resurrecting, GetMovementMultiplier_Resurrecting,
    Enter_AnimatedResurrecting, Update_AnimatedResurrecting, Exit_AnimatedResurrecting,
        GetMovementMultiplier_AnimatedResurrecting)
// clang-format on

namespace {

constexpr float slideSmoothTime = 0.3f;
constexpr float steepestRamp = 0.34f;

Track* FindMainTrack() {
    const TracksManager* tracks = TracksManager::Instance();
    return tracks ? tracks->GetTrack(Track::Type::Main) : nullptr;
}

// Whether the lane beside the runner has no ground here. False beside an outer lane.
bool IsGapBeside(const TrackRunner& runner, TrackRunner::Direction direction) {
    using Lane = TrackPiece::Lane;
    const Lane outerLane = direction == TrackRunner::Direction::Left ? Lane::Left : Lane::Right;
    // A swipe during a lane change starts from the lane that the runner is heading for.
    if (runner.GetTargetLane() == outerLane) return false;
    return runner.IsTargetLaneCurrentPositionGap(runner.GetTargetLane() == Lane::Middle ? outerLane
                                                                                        : Lane::Middle);
}

// Several things can ask for a state before the next physics step enters one. The one that comes last in this
// list wins; of two with the same precedence, the later request.
enum class Precedence {
    Ground,
    Fall,
    Swipe, // a jump just past the edge still saves the runner
    FatalFall,
    AutomaticJump, // saves a dashing or revived runner from the gap
    OnlyOnce,      // a used track object or the intro does not come again
    Crash,
    Revive,
};

Precedence PrecedenceOf(MainTrackMovementController::State state) {
    using enum MainTrackMovementController::State;
    switch (state) {
    case Running:
    case RailGrinding:
    case RailGrindingLaneChanging:
        return Precedence::Ground;
    case Falling:
    case RunIntoGap:
        return Precedence::Fall;
    case Jumping:
    case Slamming:
    case Rolling:
        return Precedence::Swipe;
    case DeathFalling:
        return Precedence::FatalFall;
    case DashFixedJump:
        return Precedence::AutomaticJump;
    case DashPadding:
    case SpringJump:
    case JumpingToRails:
    case JumpingToGrapplex:
    case PerformingIntro:
        return Precedence::OnlyOnce;
    case DeathRebounding:
    case DeathTrip:
    case DeathLayingOnTrack:
        return Precedence::Crash;
    case DecideResurrection:
    case Resurrecting:
    case AnimatedResurrecting:
        return Precedence::Revive;
    }
    return Precedence::Ground;
}

} // namespace

// --- Set-up ---

void MainTrackMovementController::Initialise(Character& character, SpeedDescriptor* speedDescriptor) {
    m_character = &character;
    m_parameters = &CharacterDefaultParameters::Select(
        character.Owner(), &MainTrackMovementControllerParametersOverride::m_mainTrackMovementParameters,
        &CharacterDefaultParameters::m_mainTrackMovementControllerParameters);
    m_characterAnimationEvents =
        character.Owner().GetInSubtree<CharacterAnimationEvents>(Object::Include::Inactive);
    BuildTrackRunner(speedDescriptor);
    BuildCurveRunners();
    BuildStateMachine();
}

void MainTrackMovementController::Reset(SpeedDescriptor* speedDescriptor) {
    BuildTrackRunner(speedDescriptor);
    if (!m_trackRunner) return;
    if (Body* body = m_character->CharacterRigidBody()) {
        body->SetPosition(m_trackRunner->Position());
        body->SetRotation(m_trackRunner->Orientation());
    }
    m_offset = m_offsetVelocity = glm::vec3(0);

    // The player can quit in any state. A new state machine keeps that state's Exit out of this run, where it
    // could score, and enters the intro even if the last run ended in it.
    BuildStateMachine();
    SetJumpDetectorActive(false);
    Animation().SetSpringJumpValue(0);
    m_isRolling = false;
    m_rollsInCurrentRollStreak = 0;
    m_rollUnderAssistObstacle = nullptr;

    BuildCurveRunners();
    m_accelerationCurve.Reset();
    m_reviveSpeedMultiplierCountdown = 0;
    m_causeOfDeath = CauseOfDeath::DeathNotDead;
    m_enabled = true;
}

void MainTrackMovementController::BuildTrackRunner(SpeedDescriptor* speedDescriptor) {
    Track* track = FindMainTrack();
    if (!track) return;
    m_trackRunner.emplace(*track, TrackPiece::Lane::Any, m_character->CurrentPosition(), speedDescriptor,
                          m_parameters->m_laneChangeRatio, m_parameters->m_laneChangeRatioRails,
                          m_parameters->m_laneChangeAcceptableHightLimit,
                          m_parameters->m_groundIntersectionTolerance);
}

void MainTrackMovementController::BuildCurveRunners() {
    m_jumpPattern = CurveRunner(m_parameters->m_jumpingHeight);
    m_slamPattern = CurveRunner(m_parameters->m_slamSpeed);
    m_rollingPattern = CurveRunner(m_parameters->m_rollingSpeedMultiplier);
    m_dashpaddingPattern = CurveRunner(m_parameters->m_dashpaddingSpeedMultiplier);
    m_accelerationCurve = CurveRunner(m_parameters->m_postEventAcceleration);
    m_deathReboundPatternY = CurveRunner(m_parameters->m_deathReboundVelocityY);
    m_deathTripPatternY = CurveRunner(m_parameters->m_deathTripVelocityY);
    m_dashpaddingPattern.Reset(m_dashpaddingPattern.GetDuration());
    m_accelerationCurve.Reset(m_accelerationCurve.GetDuration());
}

void MainTrackMovementController::BuildStateMachine() {
    m_stateMachine.emplace(*this);
    m_updateInput = m_stateMachine->RegisterExtendedMethod("UpdateInput");
    m_getMovementMultiplier = m_stateMachine->RegisterExtendedMethod("GetMovementMultiplier");
    m_onCollisionEnter = m_stateMachine->RegisterExtendedMethod("OnCollisionEnter");
    m_isVulnerableToEnemies = m_stateMachine->RegisterExtendedMethod("isVulnerableToEnemies");
}

// --- The physics step and the frame ---

void MainTrackMovementController::Step(float timeDelta) {
    m_rollStreakCoolDownTimer += Time::Delta();
    if (!m_character->CharacterRigidBody() || !m_trackRunner) return;
    if (!m_enabled) return;

    // A state's Enter or Update can end the run, which disables the controller.
    m_stateMachine->UpdateStateChanges();
    if (!m_enabled) return;
    m_accelerationCurve.Update();
    m_vulnerableToEnemysGracePeriodTimer =
        std::max(m_vulnerableToEnemysGracePeriodTimer - Time::Delta(), 0.0f);

    m_speedMultiplier = GetMovementMultiplier() * AdvanceReviveRamp(timeDelta);
    if (m_character->isOnRails()) m_speedMultiplier *= m_parameters->m_railsSpeedMultiplier;
    m_trackRunner->Update(m_speedMultiplier, CharacterBody().Position().y - m_trackRunner->Position().y);
    m_offset = Vector3Extensions::SmoothDampIndependentAxis(m_offset, glm::vec3(0), m_offsetVelocity,
                                                            glm::vec3(slideSmoothTime));

    m_stateMachine->Update();
    if (!m_enabled) return;
    UpdateInvalidState();
    UpdateAutoJump();
}

void MainTrackMovementController::Update(float /*timeDelta*/) {
    if (!m_enabled || !m_trackRunner || !m_character->CharacterRigidBody() || !m_character->EnableInput())
        return;
    m_stateMachine->CallExtendedMethod(m_updateInput);
}

// Also advances the dash pad's boost, which outlasts the state DashPadding.
float MainTrackMovementController::GetMovementMultiplier() {
    const float multiplier = m_stateMachine->CallExtendedMethod<float>(m_getMovementMultiplier).value_or(1);
    m_dashpaddingPattern.Update();
    if (IsSpringJumping()) return multiplier;
    if (Dashing::IsDashing()) return multiplier * m_character->DashingSpeedMultiplier();
    return m_dashpaddingPattern.Finished() ? multiplier : multiplier * m_dashpaddingPattern.Evaluate();
}

// Returns the factor on the speed, which is 1 once the ramp is over.
float MainTrackMovementController::AdvanceReviveRamp(float timeDelta) {
    if (m_reviveSpeedMultiplierCountdown <= 0) return 1;
    m_reviveSpeedMultiplierCountdown = std::max(m_reviveSpeedMultiplierCountdown - timeDelta, 0.0f);
    const SpeedDescriptor::SpeedHolder& ramp = m_parameters->m_speedMultiplierOnRevive;
    return ramp.SpeedAt(ramp.m_Duration - m_reviveSpeedMultiplierCountdown);
}

void MainTrackMovementController::UpdateInvalidState() {
    if (m_trackRunner->LaneValid()) {
        m_invalidLaneReported = false;
    } else if (m_trackRunner->TrackType() != Track::Type::Main) {
        // The end of a rail must not cut short a hop to the next one.
        const bool isHoppingToRail = m_trackRunner->IsLaneValid(m_trackRunner->GetTargetLane());
        if (!isHoppingToRail && SetState(State::Falling))
            RejoinTrack(m_trackRunner->Position(), TrackPiece::Lane::Any);
    } else if (!std::exchange(m_invalidLaneReported, true)) {
        PQOutput::LogError(Format("The main track has no path in lane {0}; the runner keeps its direction",
                                  static_cast<int>(m_trackRunner->GetCurrentLane())));
    }
}

// --- The virtual pose and the floor ---

LightweightTransform MainTrackMovementController::CalculateVirtualTrackPosition() const {
    return {m_trackRunner->Position() + m_offset, m_trackRunner->Orientation()};
}

glm::vec3 MainTrackMovementController::OffsetFromRunner(const glm::vec3& position) const {
    return Horizontal * (position - m_trackRunner->Position());
}

glm::vec3 MainTrackMovementController::FollowTrackHorizontally() const {
    glm::vec3 position = CalculateVirtualTrackPosition().m_location;
    position.y = CharacterBody().Position().y;
    return position;
}

void MainTrackMovementController::RejoinTrack(const glm::vec3& closestPosition, TrackPiece::Lane lane) {
    Track* track = FindMainTrack();
    if (!track || !m_trackRunner || !m_character->CharacterRigidBody()) return;
    m_trackRunner->RecalculatePosition(*track, closestPosition, lane);
    const Body& body = CharacterBody();
    m_offset = OffsetFromRunner(body.NextPosition());
    // Keeps the momentum of a body in motion.
    const glm::vec3 advance = body.NextPosition() - body.Position();
    const glm::vec3 runnerAdvance =
        m_trackRunner->Forward() * m_trackRunner->CurrentModifiedSpeed() * Time::StepLength();
    m_offsetVelocity =
        advance == glm::vec3(0) ? advance : Horizontal * (advance - runnerAdvance) / Time::StepLength();
}

void MainTrackMovementController::TakeSeatOf(const MainTrackMovementController& other) {
    const Zephrun::TrackRunner& seat = *other.m_trackRunner;
    m_trackRunner->RecalculatePosition(*seat.GetCurrentTrack(), seat.Position(), seat.GetCurrentLane());
    CharacterBody().SetPosition(other.CharacterBody().Position());
    CharacterBody().SetRotation(other.CharacterBody().Rotation());
    m_offset = other.m_offset;
    m_offsetVelocity = other.m_offsetVelocity;
    m_speedMultiplier = other.m_speedMultiplier;
    m_enabled = true;
}

void MainTrackMovementController::ResetToOrigin(const glm::mat4& resetTransform) {
    m_sourceRevivePosition = resetTransform * glm::vec4(m_sourceRevivePosition, 1);
    const glm::quat rotation = QuaternionExtensions::ExtractRotationFromMatrix(resetTransform);
    m_offset = rotation * m_offset;
    m_offsetVelocity = rotation * m_offsetVelocity;
    m_jumpDirection = rotation * m_jumpDirection;
}

float MainTrackMovementController::FloorHeight() const {
    const TrackPiece::Lane lane = m_trackRunner->GetTargetLane();
    const float track = m_trackRunner->Position().y;
    const float target = m_trackRunner->getLaneTransform(lane).m_location.y;
    // A body above a higher lane must not sink into its side on the way.
    const bool isAboveTarget = m_trackRunner->GetNearerLane() == lane || target > track;
    return (isAboveTarget ? target : track) + m_offset.y;
}

MainTrackMovementController::FloorCheckResult MainTrackMovementController::FollowFloor(glm::vec3& position) {
    const glm::vec3& body = CharacterBody().Position();
    // The most by which a ramp changes the height in this step.
    const float ramp =
        steepestRamp * glm::distance(glm::vec2(position.x, position.z), glm::vec2(body.x, body.z));
    const float floor = FloorHeight();
    const float track = floor - m_offset.y;
    position.y = body.y;
    if (m_trackRunner->GroundAt(body.y - ramp - floor) == Ground::Wall) return FloorCheckResult::AboveTrack;
    if (m_trackRunner->GroundAt(track - body.y - ramp) != Ground::Level) {
        HopOntoFloor();
        return FloorCheckResult::BelowTrack;
    }
    position.y = std::clamp(floor, body.y - ramp, body.y + ramp);
    m_offset.y = position.y - track;
    return m_character->isOverGap() ? FloorCheckResult::FallingIntoGap : FloorCheckResult::OnTrack;
}

MainTrackMovementController::FloorCheckResult
MainTrackMovementController::CheckForFloor(const glm::vec3& position) const {
    const float distance = position.y - FloorHeight();
    if (distance > FloorContactDistance) return FloorCheckResult::AboveTrack;
    if (m_character->isOverGap()) return FloorCheckResult::FallingIntoGap;
    return m_trackRunner->GroundAt(-distance) == Ground::Wall ? FloorCheckResult::BelowTrack
                                                              : FloorCheckResult::OnTrack;
}

void MainTrackMovementController::Land() {
    SetState(m_character->isOnRails() ? State::RailGrinding : State::Running);
    Animation().TriggerLanding();
}

void MainTrackMovementController::StayAboveGap(glm::vec3& position) const {
    position.y = std::max(position.y, FloorHeight());
}

void MainTrackMovementController::LandOnFloor(glm::vec3& position) {
    if (StopAtFloor(position)) Land();
}

bool MainTrackMovementController::StopAtFloor(glm::vec3& position) {
    const float height = FloorHeight();
    // A fast body can pass the floor within one step.
    if (height - std::max(position.y, CharacterBody().Position().y) > FloorContactDistance)
        return FollowFloor(position) != FloorCheckResult::BelowTrack;
    position.y = height;
    return true;
}

// --- Input ---

std::optional<TrackRunner::Direction>
MainTrackMovementController::UpdateInputSwitchLanes(std::optional<Direction> replayed) {
    const SimpleGestureMonitor& gestures = SimpleGestureMonitor::Instance();
    const bool left =
        (gestures.SwipeLeftDetected() || replayed == Direction::Left) && !FTUEManager::LeftDisabled();
    const bool right =
        (gestures.SwipeRightDetected() || replayed == Direction::Right) && !FTUEManager::RightDisabled();
    if (!left && !right) return {};

    const Direction direction = left ? Direction::Left : Direction::Right;
    if (Dashing::IsDashing() && IsGapBeside(*m_trackRunner, direction)) return {};
    const float heightAboveTrack = CharacterBody().Position().y - m_trackRunner->Position().y;
    if (!m_trackRunner->SwitchLanes(direction, false, heightAboveTrack)) return {};
    return direction;
}

void MainTrackMovementController::JumpIfPossible() {
    if (!Dashing::IsDashing() && !FTUEManager::JumpDisabled()) {
        // A lesson can ask for a jump while the runner is in the air.
        if (!SetState(State::Jumping, true)) return; // the swipe still counts in the state that comes first
        PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::JumpedInTheAir, 1);
    }
    SimpleGestureMonitor::Instance().ConsumeJump();
}

void MainTrackMovementController::SlamIfPossible() {
    if (!Dashing::IsDashing() && !FTUEManager::RollDisabled()) SetState(State::Slamming);
}

void MainTrackMovementController::RollIfPossible() {
    if (!IsRollPossible() || !SetState(State::Rolling, true)) return;
    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::UsedRoll, 1);
}

void MainTrackMovementController::ObeyNextSwipe() {
    m_trackRunner->EndForcedChange();
    m_rollsInCurrentRollStreak = 0;
    m_rollStreakCoolDownTimer = std::numeric_limits<float>::infinity();
}

// --- Requests ---

bool MainTrackMovementController::SetState(State state, bool retriggerIfSame) {
    if (m_character->isOnGrapplex()) return false; // a ride always ends in a fall
    const State next = m_stateMachine->GetPendingState();
    Precedence lowest = Precedence::Ground;
    if (m_stateMachine->HasPendingState())
        lowest = PrecedenceOf(next);
    else if (IsDeath(next)) // a dead runner neither swipes nor touches anything
        lowest = Precedence::FatalFall;
    if (PrecedenceOf(state) < lowest) return false;
    m_stateMachine->SetState(state, retriggerIfSame);
    return true;
}

void MainTrackMovementController::TriggerDeathState(bool tripForward) {
    SetState(tripForward ? State::DeathTrip : State::DeathRebounding);
}

void MainTrackMovementController::ForceDeath() { SetState(State::DeathRebounding); }
void MainTrackMovementController::TriggerSpringJump() { SetState(State::SpringJump); }
void MainTrackMovementController::TriggerJumpToRails() { SetState(State::JumpingToRails); }
void MainTrackMovementController::TriggerRailGrinding() { SetState(State::RailGrinding); }
void MainTrackMovementController::TriggerDashpadding() { SetState(State::DashPadding, true); }
void MainTrackMovementController::TriggerFalling() { SetState(State::Falling); }
void MainTrackMovementController::Resurrect() { SetState(State::Resurrecting); }
void MainTrackMovementController::ResurrectNoDialog() { SetState(State::Resurrecting); }

void MainTrackMovementController::TriggerIntro(bool shortVersion) {
    m_shortIntro = shortVersion;
    SetState(State::PerformingIntro);
}

void MainTrackMovementController::TriggerLeaveIntro() {
    m_accelerationCurve.Reset();
    m_speedingUpToFullRun = true;
}

void MainTrackMovementController::CancelLaneSwitch() {
    if (m_trackRunner) m_trackRunner->CancelSwitch();
}

void MainTrackMovementController::OnCollisionEnter(const CollisionData& collision) {
    if (IsWall(collision)) m_causeOfDeath = CauseOfDeath::DeathTallCollision;
    m_stateMachine->CallExtendedMethod(m_onCollisionEnter, collision);
}

bool MainTrackMovementController::IsWall(const CollisionData& collision) {
    const auto* obstacle = collision.m_collider->Owner().GetInAncestors<TrackObstacle>();
    return obstacle && (obstacle->m_type == TrackObstacle::Type::HeightGapBlocker ||
                        obstacle->m_type == TrackObstacle::Type::HalfHeightGapBlocker);
}

// --- Queries ---

bool MainTrackMovementController::IsResurrecting() const {
    return CurrentState() == State::Resurrecting || CurrentState() == State::AnimatedResurrecting;
}

bool MainTrackMovementController::IsDeath(State state) {
    switch (state) {
    case State::DeathRebounding:
    case State::DeathTrip:
    case State::DeathLayingOnTrack:
    case State::DeathFalling:
    case State::DecideResurrection:
    case State::RunIntoGap:
        return true;
    default:
        return false;
    }
}

bool MainTrackMovementController::isVulnerabletoEnemies() const {
    if (FTUEManager::GameplayTutorialInProgress() || m_vulnerableToEnemysGracePeriodTimer > 0) return false;
    return m_stateMachine->CallExtendedMethod<bool>(m_isVulnerableToEnemies).value_or(true);
}

bool MainTrackMovementController::isAbleToResurrect() const {
    const Team* team = Team::Instance();
    return team && (team->CanRevive(true) || team->CanRevive(false));
}

std::string MainTrackMovementController::StateName() const {
    return m_stateMachine ? ToText(static_cast<int32_t>(CurrentState())) : "none";
}

const MainTrackMovementControllerParameters& MainTrackMovementController::Parameters() const {
    return *m_parameters;
}

CharacterAnimationEvents* MainTrackMovementController::AnimationEvents() const {
    return m_characterAnimationEvents.Get();
}

float MainTrackMovementController::JumpTimeLength() const { return m_parameters->m_jumpingHeight.EndTime(); }
float MainTrackMovementController::JumpHeight() const { return m_parameters->m_jumpHeight; }
float MainTrackMovementController::SpringJumpHeight() const { return m_parameters->m_springJumpArcHeight; }

Body& MainTrackMovementController::CharacterBody() const { return *m_character->CharacterRigidBody(); }

AnimationController& MainTrackMovementController::Animation() const {
    return m_character->AnimationController();
}

void MainTrackMovementController::SetJumpDetectorActive(bool active) {
    if (JumpDetectionController* detector = m_character->JumpDetector()) detector->Owner().SetActive(active);
}

} // namespace Zephrun
