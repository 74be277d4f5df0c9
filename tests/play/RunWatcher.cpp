#include "tests/play/RunWatcher.h"

#include "content/scoring/Dashing.h"
#include "core/events/PQEventDispatch.h"
#include "platform/interface/CanvasGroup.h"
#include "platform/objects/Scene.h"
#include "platform/objects/Time.h"
#include "platform/physics/Body.h"
#include "platform/text/Format.h"
#include "platform/world/Model.h"
#include "presentation/camera/CameraController.h"
#include "presentation/camera/CameraStateMachine.h"
#include "runner/character/Team.h"
#include "runner/motion/MainTrackMovementControllerParameters.h"
#include "shell/flow/GameFlow.h"
#include "shell/flow/PauseSystem.h"
#include "shell/time/TimeScaler.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"
#include "ui/stacks/OverlaySystem.h"

namespace Zephrun {

DESCRIBE(RunWatcher, Component, Event_ResetToOrigin)

namespace {

using State = MainTrackMovementController::State;

// A ramp rises by 4 within 18 on average, and by a third in its middle.
constexpr float steepestRamp = 0.34f;
// Per step. The lanes' splines are not exactly parallel, above all before a fork.
constexpr float tolerance = 0.08f;
// The longest fall and the longest standstill, before the offer of a revive, last 2 s.
constexpr float stuckSeconds = 6;

float SteepestSlope(const Curve& curve) {
    constexpr int parts = 60;
    const float part = curve.EndTime() / parts;
    float slope = 0;
    for (int i = 0; i < parts; ++i) {
        const float start = part * static_cast<float>(i);
        slope = std::max(slope, std::abs(curve.At(start + part) - curve.At(start)) / part);
    }
    return slope;
}

CameraStates CurrentCamera() {
    int state = 0;
    while (!CameraStateMachine::IsInState(static_cast<CameraStates>(state))) ++state;
    return static_cast<CameraStates>(state);
}

// These states put the body where the run begins or goes on.
bool IsPlaced(State state) {
    return state == State::PerformingIntro || state == State::Resurrecting ||
           state == State::AnimatedResurrecting;
}

std::string Text(const glm::vec3& point) {
    return Format("({0:0.00}, {1:0.00}, {2:0.00})", point.x, point.y, point.z);
}

} // namespace

void RunWatcher::SpeedLimits::Include(const SpeedLimits& other) {
    for (float SpeedLimits::*limit : {&SpeedLimits::Forward, &SpeedLimits::Back, &SpeedLimits::Sideways,
                                      &SpeedLimits::Up, &SpeedLimits::Down})
        this->*limit = std::max(this->*limit, other.*limit);
}

void RunWatcher::OnCreate() { PQEventDispatch::RegisterInterest(EventNames::ResetToOrigin, this); }

void RunWatcher::OnStart() {
    StartRoutine(WatchSteps());
    StartRoutine(WatchFrames());
}

void RunWatcher::Event_ResetToOrigin(const glm::mat4& resetTransform) {
    m_position = resetTransform * glm::vec4(m_position, 1);
    m_shownPosition = resetTransform * glm::vec4(m_shownPosition, 1);
}

Routine RunWatcher::WatchSteps() {
    for (;;) {
        co_await NextStep();
        CheckStep();
    }
}

Routine RunWatcher::WatchFrames() {
    for (;;) {
        co_await EndOfFrame();
        CheckFrame();
    }
}

// --- Movement ---

void RunWatcher::CheckStep() {
    Character* runner = GameFlow::RunInProgress() ? Team::RunningCharacter() : nullptr;
    const bool isSameRunner = runner && m_runner.Get() == runner;
    m_runner = runner;
    if (!runner || !runner->TrackRunner() || !runner->CharacterRigidBody()) return;

    const bool wasPlaced = IsPlaced(m_state);
    if (wasPlaced) m_lastPlaced = Time::Scaled();
    const State state = runner->MainTrackMovementController().CurrentState();
    if (state != m_state) m_previousState = std::exchange(m_state, state);
    const glm::vec3 position = runner->CharacterRigidBody()->Position();
    const glm::vec3 movement = position - std::exchange(m_position, position);

    const SpeedLimits limits = FindLimits(*runner);
    // After the release, the body loses the tether's speed only gradually.
    const float speed = glm::length(glm::vec2(movement.x, movement.z)) / Time::StepLength();
    if (runner->isOnGrapplex())
        m_tetherSpeed = {.Forward = speed, .Sideways = speed};
    else if (state != State::JumpingToGrapplex && state != State::Falling && state != State::Slamming)
        m_tetherSpeed = {};
    // The first step of a state may still belong to the one before.
    SpeedLimits allowed = std::exchange(m_limits, limits);
    allowed.Include(limits);
    allowed.Include(m_tetherSpeed);
    m_frameLimits.Include(m_lastAllowed = allowed);
    ++m_stepsInFrame;

    if (!isSameRunner || wasPlaced || IsPlaced(state) ||
        !CheckMovement("step", movement, allowed, Time::StepLength()))
        m_hasJumped = true;
    constexpr float slowestFall = 0.01f; // per step; a level road's height is not exact
    m_secondsFalling = movement.y < -slowestFall ? m_secondsFalling + Time::StepLength() : 0;
    if (m_secondsFalling > stuckSeconds) Add("never lands " + Situation(), m_secondsFalling);
    CheckGround(*runner);
}

void RunWatcher::CheckGround(const Character& runner) {
    const TrackRunner& track = *runner.TrackRunner();
    const auto sidewaysTo = [&](TrackPiece::Lane lane) {
        return std::abs(glm::dot(track.getLaneTransform(lane).m_location - m_position, track.Right()));
    };
    using enum TrackPiece::Lane;
    const TrackPiece::Lane below = std::ranges::min({Left, Middle, Right}, {}, sidewaysTo);
    constexpr float border = 0.15f; // there, either lane may count
    if (sidewaysTo(below) > TrackPiece::Width / 2 - border) return;
    const bool isOverGap = track.IsTargetLaneCurrentPositionGap(below);

    const double time = runner.MainTrackMovementController().TimeInState();
    const bool isFalling = m_state == State::RunIntoGap || m_state == State::DeathFalling;
    if (isFalling && !isOverGap && time < 1.5f * Time::StepLength())
        Add("falls through solid road " + Situation(), 0);
    const bool isOnFoot =
        m_state == State::Running || m_state == State::Rolling || m_state == State::DashPadding;
    m_stepsOverGap =
        isOnFoot && isOverGap && !runner.IsDebugInvincible() && runner.EnableInput() ? m_stepsOverGap + 1 : 0;
    if (m_stepsOverGap > 2) Add("runs over a gap " + Situation(), static_cast<float>(m_stepsOverGap));
}

RunWatcher::SpeedLimits RunWatcher::FindLimits(const Character& runner) const {
    constexpr float gravity = 9.8f;
    const MainTrackMovementController& movement = runner.MainTrackMovementController();
    const MainTrackMovementControllerParameters& tuning = movement.Parameters();
    const float speed = runner.TrackRunner()->CurrentModifiedSpeed();
    const float ramp = steepestRamp * speed;
    const float laneChange = TrackPiece::Width * SteepestSlope(tuning.m_laneChangeRatio);
    const float fall = tuning.m_fallingAcceleration * movement.TimeInState();
    // The throw pulls the body up to the beam within a second, and the ride swings it from side to side.
    if (runner.isOnGrapplex()) return {.Forward = 52, .Sideways = 17.5f, .Up = 52, .Down = 8};
    switch (movement.CurrentState()) {
    case State::Jumping: {
        const float rise = ramp + tuning.m_jumpHeight * SteepestSlope(tuning.m_jumpingHeight);
        return {speed + steepestRamp * rise, 0, laneChange, rise, rise}; // a jump from a ramp is tilted
    }
    case State::Falling: // towards the track runner, which may be ahead by a tenth of the height
        return {speed + 0.1f * fall, 0, laneChange, ramp, ramp + fall};
    case State::DeathFalling:
        return {speed, 0, laneChange, 0, fall};
    case State::Slamming:
        return {speed, 0, laneChange, ramp, ramp + tuning.m_slamSpeed.At(0)};
    case State::SpringJump: {
        const float pull = gravity * tuning.m_springJumpGravityMultiplier;
        const float rise = std::sqrt(2 * pull * tuning.m_springJumpArcHeight);
        return {speed, 0, laneChange, rise, rise + ramp};
    }
    case State::DashFixedJump: { // lasts at most 1.3 s
        const float rise = ramp + gravity * tuning.m_dashFixedJumpGravityMultiplier * 0.65f;
        return {speed, 0, laneChange, rise, rise};
    }
    case State::RailGrindingLaneChanging: { // the hop's arc
        const float rise = ramp + SteepestSlope(tuning.m_railsLaneChangeJumpHeight) /
                                      tuning.m_laneChangeRatioRails.EndTime();
        return {speed, 0, laneChange, rise, rise};
    }
    case State::JumpingToRails: // the same flight each time, to the start of the nearest rail
        return {.Forward = 22, .Sideways = 7, .Up = 80, .Down = 27};
    case State::DeathRebounding:
        return {.Back = -tuning.m_deathReboundZVelocity,
                .Up = 4,
                .Down = 1 - tuning.m_deathReboundVelocityY.At(movement.TimeInState())};
    case State::DeathTrip:
        return {.Forward = 0.5f * runner.TrackRunner()->CurrentSpeed(),
                .Up = 2,
                .Down = 1 - tuning.m_deathTripVelocityY.At(movement.TimeInState())};
    default: {
        // A lane change may begin towards a lane that is a little higher, and then the body is there at once.
        const bool isChanging = runner.TrackRunner()->ChangingLanes();
        const float step = isChanging ? tuning.m_laneChangeAcceptableHightLimit / Time::StepLength() : 0;
        return {speed, 0, laneChange, ramp + step, ramp};
    }
    }
}

bool RunWatcher::CheckMovement(const char* what, const glm::vec3& movement, const SpeedLimits& limits,
                               float seconds) {
    const glm::vec3 direction = m_runner->TrackRunner()->Forward();
    const glm::vec2 forward = glm::normalize(glm::vec2(direction.x, direction.z));
    const glm::vec2 level(movement.x, movement.z);
    const float along = glm::dot(level, forward);
    bool isRight = true;
    const auto check = [&](const char* side, float distance, float speed) {
        const float excess = distance - speed * seconds;
        if (excess <= tolerance * std::max(1.0f, seconds / Time::StepLength())) return;
        isRight = false;
        Add(Format("{0} {1} {2}", what, side, Situation()), excess,
            Format("moved {0:0.00} instead of {1:0.00}", distance, speed * seconds));
    };
    check("forward", along, limits.Forward);
    check("back", -along, limits.Back);
    check("sideways", glm::length(level - along * forward), limits.Sideways);
    check("up", movement.y, limits.Up);
    check("down", -movement.y, limits.Down);
    return isRight;
}

// --- The picture ---

void RunWatcher::CheckFrame() {
    const SpeedLimits limits = std::exchange(m_frameLimits, m_lastAllowed);
    const int steps = std::exchange(m_stepsInFrame, 0);
    const bool hasJumped = std::exchange(m_hasJumped, false);
    const int models = Model::BuildCount() - std::exchange(m_modelCount, Model::BuildCount());
    const Character* runner = GameFlow::RunInProgress() ? m_runner.Get() : nullptr;
    if (!runner || runner != Team::RunningCharacter()) return;

    // The picture lags by up to a step, so it shows a jump until the frame of the next step.
    const glm::vec3 shown = runner->CurrentPosition();
    const glm::vec3 movement = shown - std::exchange(m_shownPosition, shown);
    const bool wasShowingJump = m_isShowingJump;
    if (steps > 0) m_isShowingJump = hasJumped;
    // The first frame after a pause also runs the steps that were due when the pause began.
    const float seconds = std::max(Time::Delta(), static_cast<float>(steps) * Time::StepLength());
    if (!wasShowingJump && !m_isShowingJump) CheckMovement("frame", movement, limits, seconds);

    const Team::SwapState swap = Team::Instance()->TeamSwapState();
    const bool isCovered = !MenuSystem::Instance()->Empty() || !DialogSystem::Instance()->Empty() ||
                           swap == Team::SwapState::Selecting;
    if (!isCovered && models > 0) Add("models are built", static_cast<float>(models));
    const bool isHeld = isCovered || PauseSystem::IsGamePaused() || TimeScaler::Game() == 0 || // by a lesson
                        runner->MainTrackMovementController().IsWaitingForRevive();
    m_secondsStill = isHeld || glm::length(movement) > 0.001f ? 0 : m_secondsStill + Time::UnscaledDelta();
    if (m_secondsStill > stuckSeconds) Add("stands still " + Situation(), m_secondsStill);
    if (isCovered || swap != Team::SwapState::None || !runner->IsAlive() ||
        runner->MainTrackMovementController().IsDeadState() || IsPlaced(m_state))
        return;
    CheckPicture(*runner);
    CheckCamera(*runner);
    CheckDisplay();
    CheckWalls(*runner);
}

void RunWatcher::CheckPicture(const Character& runner) {
    constexpr double flash = 0.26; // covers the picture after a revive
    if (Time::Scaled() < m_lastPlaced + flash) return;
    constexpr float radius = 0.4f;
    const float height = runner.MainTrackMovementController().IsRolling() ? 0.8f : 1.6f;
    const Camera& camera = *CameraController::Instance()->MainCamera();
    glm::vec2 min(1), max(0);
    for (const float x : {-radius, radius}) {
        for (const float y : {0.0f, height}) {
            const glm::vec3 point = camera.WorldToViewport(runner.Owner().PointToWorld({x, y, 0}));
            if (point.z <= 0) return Add("behind the camera " + Situation(), 0);
            min = glm::min(min, glm::vec2(point));
            max = glm::max(max, glm::vec2(point));
        }
    }
    const float outside = std::max({-min.x, -min.y, max.x - 1, max.y - 1});
    constexpr float allowed = 0.03f; // the soles, for a frame or two at the end of a fast fall
    if (outside > allowed)
        Add("not wholly in the picture " + Situation(), outside,
            Format("from {0:0.00}, {1:0.00} to {2:0.00}, {3:0.00}", min.x, min.y, max.x, max.y));
}

void RunWatcher::CheckCamera(const Character& runner) {
    const MainTrackMovementController& movement = runner.MainTrackMovementController();
    const CameraStates camera = CurrentCamera();
    const TrackPiece* piece = runner.CurrentPiece();
    // A dash pauses there.
    const bool isOnTurnOrInTunnel = piece && (piece->PieceType() == TrackPiece::Type::Tunnel ||
                                              piece->PieceType() == TrackPiece::Type::TurnLeft ||
                                              piece->PieceType() == TrackPiece::Type::TurnRight);
    const float height = m_position.y - runner.TrackRunner()->Position().y;
    bool isRight = camera == CameraStates::Following;
    if (runner.isOnGrapplex())
        isRight = camera == CameraStates::GrapplexFollowing;
    else if (movement.IsSpringJumping())
        isRight = camera == CameraStates::SpringJumping;
    else if (height > 1 &&
             (camera == CameraStates::SpringJumping || camera == CameraStates::GrapplexFollowing))
        isRight = true; // they stay for the way down
    else if (Dashing::IsDashing())
        isRight = camera == CameraStates::Dashing || (isRight && isOnTurnOrInTunnel);
    else if (runner.TrackRunner()->TrackType() == Track::Type::Rails)
        isRight = camera == CameraStates::FollowingOnHighRails;
    else // the spring's camera fades out after the landing
        isRight = isRight || camera == CameraStates::SpringJumping;

    // A change takes effect in the next frame, and some lead through another state.
    constexpr int framesToChange = 4;
    m_framesWithWrongCamera = isRight ? 0 : m_framesWithWrongCamera + 1;
    if (m_framesWithWrongCamera > framesToChange)
        Add("the wrong camera " + Situation(), static_cast<float>(m_framesWithWrongCamera));
}

void RunWatcher::CheckDisplay() {
    const OverlaySystem& overlays = *OverlaySystem::Instance();
    const Dashing& dashing = *Dashing::Instance();
    const bool isFull = dashing.GetChargeProgress() == 1;
    const bool isCharged = dashing.CurrentState() == Dashing::State::Charged;
    if (!m_chargedMeter) m_chargedMeter = Scenes::FindObject("ingame HUD/SafeZone/meter/lit/charged");
    if (!m_dashingMeter) m_dashingMeter = Scenes::FindObject("ingame HUD/SafeZone/meter/lit/dashing");
    if (!m_dashPrompt) m_dashPrompt = Scenes::FindObject("ingame_dashchargedprompt/SafeZone/prompt");
    const bool asksForDash = m_dashPrompt && m_dashPrompt->IsActiveInHierarchy() &&
                             m_dashPrompt->Get<CanvasGroup>()->alpha == 1; // it fades out
    const bool isShownWrongly =
        overlays.IsOpen(OverlayPageIdentifier::ingameHUD) &&
        (m_chargedMeter->IsActiveInHierarchy() != isCharged ||
         m_dashingMeter->IsActiveInHierarchy() != Dashing::IsDashing() || (asksForDash && !isCharged));
    // A full meter becomes charged in the next frame.
    const bool isStuck = !Dashing::IsDashing() && isFull != isCharged;
    m_framesWithWrongMeter = isShownWrongly || isStuck ? m_framesWithWrongMeter + 1 : 0;
    if (m_framesWithWrongMeter > 1)
        Add(isStuck ? "a meter that is charged but not full, or full but not charged"
                    : "a meter that shows another state of the dash",
            static_cast<float>(m_framesWithWrongMeter),
            Format("{0:0.00} full, state {1}, {2}", dashing.GetChargeProgress(),
                   static_cast<int>(dashing.CurrentState()),
                   m_dashingMeter->IsActiveInHierarchy()   ? "shown as dashing"
                   : m_chargedMeter->IsActiveInHierarchy() ? "shown as charged"
                                                           : "shown as filling"));
}

void RunWatcher::CheckWalls(const Character& runner) {
    constexpr float depth = 0.5f; // a lane change may cross a step of 0.2, or the edge of a ramp
    const TrackRunner& track = *runner.TrackRunner();
    float deepest = 0;
    for (const TrackPiece::Lane lane :
         {TrackPiece::Lane::Left, TrackPiece::Lane::Middle, TrackPiece::Lane::Right}) {
        const glm::vec3 toFloor = track.getLaneTransform(lane).m_location - m_position;
        const bool isAbove = std::abs(glm::dot(toFloor, track.Right())) < 0.5f * TrackPiece::Width &&
                             std::abs(glm::dot(toFloor, track.Forward())) < 1; // not the high rails ahead
        // Where no wall stands, as at a tether's end, a late lane change may leave a raised lane through its
        // side.
        const bool isLeaving = track.ChangingLanes() && lane == track.GetCurrentLane();
        const bool isSolid =
            !isLeaving && track.IsLaneValid(lane) && !track.IsTargetLaneCurrentPositionGap(lane);
        if (isSolid && isAbove) deepest = std::max(deepest, toFloor.y);
    }
    const bool isInWall = deepest > depth && !runner.isOnGrapplex();
    m_framesInWall = isInWall ? m_framesInWall + 1 : 0;
    // A runner who meets a wall unhurt is on top an eighth of a second later.
    const bool isClimbing = runner.MainTrackMovementController().CurrentState() == State::DashFixedJump;
    const float reactionTime = isClimbing ? 0.16f : 0.04f; // two physics steps
    if (m_framesInWall > 2 && static_cast<float>(m_framesInWall) * Time::Delta() > reactionTime)
        Add("in a wall " + Situation(), deepest);
}

// --- The report ---

// What the runner does, for the report.
std::string RunWatcher::Situation() const {
    return Format("[{0} -> {1}, {2}{3}{4}]", EnumName(m_previousState), EnumName(m_state),
                  EnumName(CurrentCamera()), Dashing::IsDashing() ? ", dashing" : "",
                  m_runner->Invincibility().Invincible() ? ", invincible" : "");
}

void RunWatcher::Add(const std::string& kind, float excess, const std::string& details) {
    Fault& fault = m_faults[kind];
    const double time = Time::Real();
    if (fault.Count == 0 || time > fault.LastTime + 0.5) ++fault.Count; // or it still goes on
    fault.LastTime = time;
    if (!fault.Example.empty() && excess <= fault.Worst) return;
    fault.Worst = excess;
    const TrackSegment* segment = m_runner->LastKnownSegment();
    fault.Example = Format(
        "by {0:0.00} at {1:0.00} s, {2} fps, {3} for {4:0.00} s, body {5}, track {6} on {7} {8}", excess,
        time, std::lround(1 / Time::UnscaledDelta()), Situation(),
        m_runner->MainTrackMovementController().TimeInState(), Text(m_position),
        Text(m_runner->TrackRunner()->Position()), segment ? segment->Owner().Name() : "no segment", details);
}

std::string RunWatcher::Report() const {
    std::vector<const std::pair<const std::string, Fault>*> faults;
    for (const auto& fault : m_faults) faults.push_back(&fault);
    std::ranges::stable_sort(faults, std::greater<>(), [](const auto* fault) { return fault->second.Count; });
    std::string report;
    for (const auto* fault : faults)
        report += Format("{0} x {1}\n    {2}\n", fault->second.Count, fault->first, fault->second.Example);
    return report;
}

} // namespace Zephrun
