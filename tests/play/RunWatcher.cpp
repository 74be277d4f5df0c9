#include "tests/play/RunWatcher.h"

#include "content/scoring/Dashing.h"
#include "core/events/PQEventDispatch.h"
#include "platform/objects/Time.h"
#include "platform/physics/Body.h"
#include "platform/text/Format.h"
#include "presentation/camera/CameraController.h"
#include "presentation/camera/CameraStateMachine.h"
#include "runner/character/Team.h"
#include "runner/motion/MainTrackMovementControllerParameters.h"
#include "shell/flow/GameFlow.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"
#include "ui/stacks/OverlaySystem.h"

namespace Zephrun {

DESCRIBE(RunWatcher, Component, Event_ResetToOrigin)

namespace {

using State = MainTrackMovementController::State;

// The steepest ramps rise by 4 within 18, and more steeply in their middle.
constexpr float steepestRamp = 0.34f;
constexpr float slack = 0.03f; // units

float SteepestSlope(const Curve& curve) {
    constexpr int parts = 60;
    float slope = 0;
    for (int i = 0; i < parts; ++i) {
        const float from = curve.EndTime() * static_cast<float>(i) / parts;
        const float to = curve.EndTime() * static_cast<float>(i + 1) / parts;
        slope = std::max(slope, std::abs(curve.At(to) - curve.At(from)) / (to - from));
    }
    return slope;
}

CameraStates CurrentCamera() {
    int state = 0;
    while (!CameraStateMachine::IsInState(static_cast<CameraStates>(state))) ++state;
    return static_cast<CameraStates>(state);
}

std::string Text(const glm::vec3& v) { return Format("({0:0.00}, {1:0.00}, {2:0.00})", v.x, v.y, v.z); }

} // namespace

void RunWatcher::SpeedLimits::Include(const SpeedLimits& other) {
    Forward = std::max(Forward, other.Forward);
    Back = std::max(Back, other.Back);
    Sideways = std::max(Sideways, other.Sideways);
    Up = std::max(Up, other.Up);
    Down = std::max(Down, other.Down);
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

RunWatcher::SpeedLimits RunWatcher::FindLimits(const Character& runner) const {
    constexpr float gravity = 9.8f;
    const MainTrackMovementController& movement = runner.MainTrackMovementController();
    const MainTrackMovementControllerParameters& tuning = movement.Parameters();
    const TrackRunner& track = *movement.TrackRunner();
    const float speed = track.CurrentModifiedSpeed(), time = movement.TimeInState();
    SpeedLimits limits{.Forward = speed, .Up = steepestRamp * speed, .Down = steepestRamp * speed};
    limits.Sideways = TrackPiece::Width * SteepestSlope(tuning.m_laneChangeRatio);
    if (runner.isOnGrapplex()) return {60, 10, 20, 60, 60};
    switch (movement.CurrentState()) {
    case State::Jumping:
        limits.Up += tuning.m_jumpHeight * SteepestSlope(tuning.m_jumpingHeight);
        limits.Down = limits.Up;
        break;
    case State::Falling:
        limits.Down += tuning.m_fallingAcceleration * time;
        break;
    case State::Slamming:
        limits.Down += tuning.m_slamSpeed.At(0);
        break;
    case State::SpringJump:
        limits.Up =
            std::sqrt(2 * gravity * tuning.m_springJumpGravityMultiplier * tuning.m_springJumpArcHeight);
        limits.Down += gravity * tuning.m_springJumpGravityMultiplier * time;
        break;
    case State::DashFixedJump:
        limits.Up += gravity * tuning.m_dashFixedJumpGravityMultiplier * 0.65f;
        limits.Down = limits.Up;
        break;
    case State::RailGrindingLaneChanging:
        limits.Up += 8;
        limits.Down += 8;
        break;
    case State::JumpingToRails:
        return {60, 0, 10, 90, 60};
    case State::DeathRebounding:
        return {0, 6, 0, 4, 8};
    case State::DeathTrip:
        return {0.5f * track.CurrentSpeed(), 0, 0, 2, 6};
    case State::DeathFalling:
        limits.Down += tuning.m_fallingAcceleration * time;
        break;
    default:
        break;
    }
    return limits;
}

void RunWatcher::CheckStep() {
    Character* runner = GameFlow::IsRunInProgress() ? Team::RunningCharacter() : nullptr;
    if (!runner || !runner->TrackRunner() || !runner->CharacterRigidBody()) {
        m_runner = nullptr;
        m_isShown = false;
        return;
    }
    const MainTrackMovementController& movement = runner->MainTrackMovementController();
    if (movement.CurrentState() != m_state) m_previousState = std::exchange(m_state, movement.CurrentState());
    const glm::vec3 position = runner->CharacterRigidBody()->Position();
    const glm::vec3 moved = position - std::exchange(m_position, position);
    const SpeedLimits limits = FindLimits(*runner);
    SpeedLimits allowed = limits;
    allowed.Include(std::exchange(m_limits, limits));
    m_frameLimits.Include(allowed);
    const bool isRevived = m_state == State::Resurrecting || m_state == State::AnimatedResurrecting ||
                           m_previousState == State::Resurrecting ||
                           m_previousState == State::AnimatedResurrecting;
    if (m_runner.Get() == runner && !isRevived) CheckMovement("step", moved, allowed, Time::StepLength());
    m_runner = runner;
}

void RunWatcher::CheckMovement(const char* what, const glm::vec3& movement, const SpeedLimits& limits,
                               float seconds) {
    const TrackRunner& track = *m_runner->TrackRunner();
    glm::vec3 forward = track.Forward();
    forward = glm::normalize(glm::vec3(forward.x, 0, forward.z));
    const float along = glm::dot(movement, forward);
    const float across =
        glm::length(glm::vec2(movement.x, movement.z) - along * glm::vec2(forward.x, forward.z));
    const auto check = [&](const char* direction, float distance, float speed) {
        if (distance > speed * seconds + slack)
            Add(Format("{0} {1}", what, direction),
                Format("moved {0:0.000}, allowed {1:0.000}", distance, speed * seconds));
    };
    check("forward", along, limits.Forward);
    check("back", -along, limits.Back);
    check("sideways", across, limits.Sideways);
    check("up", movement.y, limits.Up);
    check("down", -movement.y, limits.Down);
}

void RunWatcher::CheckFrame() {
    const SpeedLimits limits = std::exchange(m_frameLimits, m_limits);
    if (!m_runner || !GameFlow::IsRunInProgress() || m_runner.Get() != Team::RunningCharacter()) {
        m_isShown = false;
        return;
    }
    const glm::vec3 shown = m_runner->CurrentPosition();
    const glm::vec3 moved = shown - std::exchange(m_shownPosition, shown);
    const bool isRevived = m_state == State::Resurrecting || m_state == State::AnimatedResurrecting ||
                           m_previousState == State::Resurrecting ||
                           m_previousState == State::AnimatedResurrecting;
    if (!isRevived && std::exchange(m_isShown, true)) CheckMovement("frame", moved, limits, Time::Delta());
    const MainTrackMovementController& movement = m_runner->MainTrackMovementController();
    if (movement.IsDeadState() || !m_runner->IsAlive() || movement.IsResurrecting() ||
        m_state == State::PerformingIntro || Team::Instance()->TeamSwapState() != Team::SwapState::None ||
        !MenuSystem::Instance()->Empty() || !DialogSystem::Instance()->Empty())
        return;
    CheckPicture(*m_runner);
    CheckCamera(*m_runner);
    CheckDisplay(*m_runner);
    CheckWalls(*m_runner);
}

void RunWatcher::CheckPicture(const Character& runner) {
    constexpr float radius = 0.4f;
    const float height = runner.MainTrackMovementController().IsRolling() ? 0.8f : 1.6f;
    const Camera& camera = *CameraController::Instance()->MainCamera();
    glm::vec2 min(1), max(0);
    for (const glm::vec3& corner : {glm::vec3(-radius, 0, 0), glm::vec3(radius, 0, 0),
                                    glm::vec3(-radius, height, 0), glm::vec3(radius, height, 0)}) {
        const glm::vec3 point = camera.WorldToViewport(runner.Owner().PointToWorld(corner));
        if (point.z <= 0) return Add("picture behind the camera", "");
        min = glm::min(min, glm::vec2(point));
        max = glm::max(max, glm::vec2(point));
    }
    if (getenv("DBG") && Time::Real() > atof(getenv("DBG")) && Time::Real() < atof(getenv("DBG")) + 1.5)
        std::cout << Format(
            "{0:0.000} {1} body {2} camera {3} {4} from {5:0.00}, {6:0.00} to {7:0.00}, {8:0.00}\n",
            Time::Real(), EnumName(m_state), Text(runner.CurrentPosition()), Text(camera.Owner().Position()),
            EnumName(CurrentCamera()), min.x, min.y, max.x, max.y);
    if (min.x < 0 || min.y < 0 || max.x > 1 || max.y > 1)
        Add(Format("picture {0}", min.x < 0   ? "left"
                                  : min.y < 0 ? "bottom"
                                  : max.x > 1 ? "right"
                                              : "top"),
            Format("from {0:0.00}, {1:0.00} to {2:0.00}, {3:0.00}", min.x, min.y, max.x, max.y));
}

void RunWatcher::CheckCamera(const Character& runner) {
    const MainTrackMovementController& movement = runner.MainTrackMovementController();
    const CameraStates camera = CurrentCamera();
    const TrackPiece* piece = runner.CurrentPiece();
    const bool isPaused = piece && (piece->PieceType() == TrackPiece::Type::Tunnel ||
                                    piece->PieceType() == TrackPiece::Type::TurnLeft ||
                                    piece->PieceType() == TrackPiece::Type::TurnRight);
    bool isRight = true;
    if (runner.isOnGrapplex())
        isRight = camera == CameraStates::GrapplexFollowing;
    else if (movement.IsFallingState() && camera == CameraStates::GrapplexFollowing)
        isRight = true;
    else if (Dashing::IsDashing())
        isRight = camera == CameraStates::Dashing || (isPaused && camera == CameraStates::Following);
    else if (movement.IsSpringJumping())
        isRight = camera == CameraStates::SpringJumping ||
                  (movement.TimeInState() > 1.9f && camera == CameraStates::Following);
    else if (runner.TrackRunner()->TrackType() == Track::Type::Rails)
        isRight = camera == CameraStates::FollowingOnHighRails;
    else
        isRight = camera == CameraStates::Following || camera == CameraStates::SpringJumping;
    m_framesWithWrongCamera = isRight ? 0 : m_framesWithWrongCamera + 1;
    if (m_framesWithWrongCamera > 4) Add("camera", "");
}

void RunWatcher::CheckDisplay(const Character&) {
    const Dashing& dashing = *Dashing::Instance();
    const bool isFull = dashing.GetChargeProgress() == 1;
    const bool isCharged = dashing.CurrentState() == Dashing::State::Charged;
    const bool isPromptShown =
        OverlaySystem::Instance()->IsOpen(OverlayPageIdentifier::ingame_dashchargedprompt);
    if (isPromptShown && !isCharged) Add("display prompt without a charged dash", "");
    const bool isWrong = !Dashing::IsDashing() && isFull != isCharged;
    m_framesWithWrongMeter = isWrong ? m_framesWithWrongMeter + 1 : 0;
    if (m_framesWithWrongMeter > 1)
        Add(Format("display meter {0}", isFull ? "full but not charged" : "charged but not full"), "");
}

void RunWatcher::CheckWalls(const Character& runner) {
    if (runner.isOnGrapplex()) return;
    const TrackRunner& track = *runner.TrackRunner();
    const glm::vec3 position = runner.CharacterRigidBody()->Position();
    for (const TrackPiece::Lane lane :
         {TrackPiece::Lane::Left, TrackPiece::Lane::Middle, TrackPiece::Lane::Right}) {
        const glm::vec3 floor = track.getLaneTransform(lane).m_location;
        const float beside = std::abs(glm::dot(position - floor, track.Right()));
        // During the jump to the high rails they are still far ahead.
        const bool isBelow = std::abs(glm::dot(position - floor, track.Forward())) < 1;
        if (track.IsLaneValid(lane) && isBelow && beside < 0.5f * TrackPiece::Width &&
            floor.y > position.y + 0.5f)
            Add("wall", Format("{0:0.00} below the lane", floor.y - position.y));
    }
}

void RunWatcher::Add(const std::string& fault, const std::string& details) {
    const std::string key =
        Format("{0} [{1} -> {2}, camera {3}{4}]", fault, EnumName(m_previousState), EnumName(m_state),
               EnumName(CurrentCamera()), Dashing::IsDashing() ? ", dashing" : "");
    Fault& known = m_faults[key];
    const double time = Time::Real();
    const bool goesOn = known.Count && time - known.LastTime < 0.2;
    known.LastTime = time;
    if (goesOn) return;
    ++known.Count;
    if (known.Examples.size() >= 3) return;
    known.Examples.push_back(Format(
        "{0} fps, {1:0.00} s, {2:0.00} s in the state, body {3}, track {4}, {5}; {6}",
        std::lround(1 / Time::UnscaledDelta()), time, m_runner->MainTrackMovementController().TimeInState(),
        Text(m_position), Text(m_runner->TrackRunner()->Position()),
        m_runner->LastKnownSegment() ? m_runner->LastKnownSegment()->Owner().Name() : "", details));
}

std::string RunWatcher::Report() const {
    std::vector<const std::pair<const std::string, Fault>*> faults;
    for (const auto& fault : m_faults) faults.push_back(&fault);
    std::ranges::stable_sort(faults, std::greater<>(), [](const auto* fault) { return fault->second.Count; });
    std::string report;
    for (const auto* fault : faults) {
        report += Format("{0} x {1}\n", fault->second.Count, fault->first);
        for (const std::string& example : fault->second.Examples) report += "    " + example + "\n";
    }
    return report;
}

} // namespace Zephrun
