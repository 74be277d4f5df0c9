#include "presentation/camera/CameraStateMachine.h"

#include "content/scoring/Dashing.h"
#include "core/events/PQEventDispatch.h"
#include "core/log/PQOutput.h"
#include "platform/maths/Smoothing.h"
#include "platform/objects/Time.h"
#include "presentation/camera/CameraController.h"
#include "presentation/camera/transitions/CameraTransition.h"
#include "runner/character/Team.h"
#include "track/segments/TrackObstacle.h"

DESCRIBE_STATES(Zephrun::CameraStates, Off, IntroCutscene, Following, TeamSwapping, GrapplexFollowing,
                Dashing, FollowingOnHighRails, SpringJumping)
DESCRIBE_ENUM(Zephrun::CameraTransitions, None, ToTeamSwap, FromTeamSwap)

namespace Zephrun {
namespace {

constexpr float RollUnderArc = 90;           // degrees
constexpr float RollUnderSmoothTime = 0.05f; // seconds
constexpr BitFlags32 RollUnderTypes =
    BitFlags32::SelectFlag(TrackObstacle::Type::Medium) | BitFlags32::SelectFlag(TrackObstacle::Type::High);

constexpr float LandingHeight = 1; // a runner that is higher above the road is still on the way down

float HorizontalDistance(const glm::vec3& a, const glm::vec3& b) { return std::hypot(a.x - b.x, a.z - b.z); }

bool IsRunnerOn(Track::Type type) {
    const Character* character = Team::RunningCharacter();
    const TrackRunner* runner = character ? character->TrackRunner() : nullptr;
    return runner && runner->GetCurrentTrack() && runner->TrackType() == type;
}

const TrackObstacle* FindRollUnderObstacle(const Character& character, float range) {
    const TrackRunner& runner = *character.TrackRunner();
    if (!character.MainTrackMovementController().IsRolling() || !runner.GetCurrentSegment()) return nullptr;
    float distance = 0;
    return runner.GetCurrentTrack()->GetNearestObstacleInArc(
        *runner.GetCurrentSegment(), character.CurrentPosition(), character.Owner().Forward(), RollUnderArc,
        range, runner.GetCurrentLane(), RollUnderTypes, distance);
}

} // namespace

DESCRIBE(CameraStateMachine, Component, m_followCameras, m_highRailsFollowCameras,
         m_followUnderObstaclesCameras, m_followUnderLerpCurve, m_teamSwapCamera, m_dashCameras,
         m_grapplexCamera, m_springJumpCamera, m_springJumpCameraWeightCurve, Event_EndRunning,
         Event_ResetToOrigin, Enter_Off, Exit_Off, Enter_IntroCutscene, Enter_Following, Update_Following,
         Enter_FollowingOnHighRails, Update_FollowingOnHighRails, Enter_TeamSwapping, Update_TeamSwapping,
         Enter_GrapplexFollowing, Enter_Dashing, Enter_SpringJumping, Update_SpringJumping)

void CameraStateMachine::OnCreate() {
    m_statemachine.emplace(*this);
    s_instance = this;
    PQEventDispatch::RegisterInterest(EventNames::EndRunning, this);
    PQEventDispatch::RegisterInterest(EventNames::ResetToOrigin, this);
    m_springJumpCameraWeightPattern = CurveRunner(m_springJumpCameraWeightCurve);
}

void CameraStateMachine::OnStart() { m_statemachine->SetState(CameraStates::Off); }

void CameraStateMachine::OnFrame() {
    if (m_followsRunner) m_statemachine->SetState(StateForRunner());
    m_statemachine->UpdateStateChanges(/*forceStateChange*/ true);
    m_statemachine->Update();
}

void CameraStateMachine::FollowRunner() {
    if (s_instance) s_instance->m_followsRunner = true;
}

void CameraStateMachine::SetState(CameraStates state) {
    if (!s_instance) return;
    s_instance->m_followsRunner = false;
    s_instance->m_statemachine->SetState(state);
}

bool CameraStateMachine::IsInState(CameraStates state) {
    return s_instance && s_instance->m_statemachine->getState() == state;
}

void CameraStateMachine::SetIntroCutsceneState(CameraProxy* proxy) {
    if (s_instance) s_instance->m_externalProxy = proxy;
    SetState(CameraStates::IntroCutscene);
}

void CameraStateMachine::Event_EndRunning(PlayerStateWriter&, const std::string&) {
    SetState(CameraStates::Off);
    m_closestRollUnderObstaclePosition = glm::vec3(0);
}

void CameraStateMachine::Event_ResetToOrigin(const glm::mat4& resetTransform) {
    glm::vec3& position = m_closestRollUnderObstaclePosition;
    if (position != glm::vec3(0)) position = resetTransform * glm::vec4(position, 1);
}

// --- Choosing a state ---

CameraStates CameraStateMachine::StateForRunner() const {
    const Character* character = Team::RunningCharacter();
    const TrackRunner* runner = character ? character->TrackRunner() : nullptr;
    if (!runner || !runner->GetCurrentTrack()) return CameraStates::Following;
    if (character->isOnGrapplex()) return CameraStates::GrapplexFollowing;
    if (character->MainTrackMovementController().IsSpringJumping()) return CameraStates::SpringJumping;

    // The cameras of the tether and the spring stay for the way down, even if the runner slams or dashes. The
    // other cameras would lose sight of a runner that falls from so high.
    const CameraStates current = m_statemachine->getState();
    const bool isSpringCamera = current == CameraStates::SpringJumping;
    const float height = character->CurrentPosition().y - runner->Position().y;
    if (height > LandingHeight && (isSpringCamera || current == CameraStates::GrapplexFollowing))
        return current;

    if (Dashing::IsDashing() && !Dashing::Instance()->IsPaused()) return CameraStates::Dashing;
    if (runner->TrackType() == Track::Type::Rails) return CameraStates::FollowingOnHighRails;
    // The spring's camera fades out after the landing.
    return isSpringCamera && !m_springJumpCameraWeightPattern.Finished() ? current : CameraStates::Following;
}

// --- Choosing a proxy ---

CameraProxy* CameraStateMachine::GetValidCameraFromList(const ProxyList& proxies) {
    const Team* team = Team::Instance();
    const CharacterDefines::Type character =
        team ? team->CurrentCharacterType() : CharacterDefines::Type::None;
    for (const Ref<CameraProxy>& proxy : proxies) {
        if (proxy && proxy->isCharacterSupported(character)) return proxy.Get();
    }
    return nullptr;
}

CameraTransition* CameraStateMachine::ExtractValidTransitionData(const Object& proxyObject) const {
    for (const std::unique_ptr<Component>& component : proxyObject.Components()) {
        auto* transition = dynamic_cast<CameraTransition*>(component.get());
        if (transition && transition->IsValidForTransitionFrom(m_statemachine->getPreviousState()))
            return transition;
    }
    return nullptr;
}

bool CameraStateMachine::SwitchTo(CameraProxy* proxy) {
    if (proxy) CameraController::Instance()->setProxy(proxy, ExtractValidTransitionData(proxy->Owner()));
    return proxy != nullptr;
}

// --- States ---

void CameraStateMachine::Enter_Off() { CameraController::SetCameraEnabled(false); }

void CameraStateMachine::Exit_Off() { CameraController::SetCameraEnabled(true); }

void CameraStateMachine::Enter_IntroCutscene() { SwitchTo(m_externalProxy.Get()); }

void CameraStateMachine::Enter_Following() {
    if (SwitchTo(GetValidFollowCamera()))
        CameraController::Instance()->setSecondaryProxy(GetValidFollowUnderCamera(), 0);
    m_eventTrggered = false;
}

void CameraStateMachine::Update_Following() {
    if (!m_followUnderLerpCurve.IsEmpty()) BlendTowardsRollUnderCamera();
    if (IsRunnerOn(Track::Type::Rails)) m_statemachine->SetState(CameraStates::FollowingOnHighRails);
}

void CameraStateMachine::Enter_FollowingOnHighRails() {
    SwitchTo(GetValidHighRailsFollowCamera());
    m_eventTrggered = false;
}

void CameraStateMachine::Update_FollowingOnHighRails() {
    if (IsRunnerOn(Track::Type::Main)) m_statemachine->SetState(CameraStates::Following);
}

void CameraStateMachine::Enter_TeamSwapping() {
    if (!SwitchTo(m_teamSwapCamera.Get())) PQOutput::LogError("CameraStateMachine has no m_teamSwapCamera.");
    m_eventTrggered = false;
}

void CameraStateMachine::Update_TeamSwapping() {
    if (m_eventTrggered || CameraController::Instance()->isCameraTransitioning()) return;
    PQEventDispatch::GenerateEvent(EventNames::CameraTransitionComplete, Transitions::ToTeamSwap);
    m_eventTrggered = true;
}

void CameraStateMachine::Enter_GrapplexFollowing() {
    if (!SwitchTo(m_grapplexCamera.Get())) PQOutput::LogError("CameraStateMachine has no m_grapplexCamera.");
}

void CameraStateMachine::Enter_Dashing() { SwitchTo(GetValidCameraFromList(m_dashCameras)); }

void CameraStateMachine::Enter_SpringJumping() {
    if (!SwitchTo(GetValidFollowCamera()) || !m_springJumpCamera) return;
    CameraController::Instance()->setSecondaryProxy(m_springJumpCamera.Get(), 0);
    m_springJumpCameraWeightPattern.Reset();
}

void CameraStateMachine::Update_SpringJumping() {
    m_springJumpCameraWeightPattern.Update();
    CameraController::Instance()->setSecondaryProxyWeight(m_springJumpCameraWeightPattern.Evaluate());
    if (m_springJumpCameraWeightPattern.Finished()) m_statemachine->SetState(CameraStates::Following);
}

// --- Rolling under obstacles ---

void CameraStateMachine::BlendTowardsRollUnderCamera() {
    const float distance = DistanceToRollUnderObstacle();
    if (distance >= m_followUnderLerpCurve.EndTime()) m_closestRollUnderObstaclePosition = glm::vec3(0);
    const float target = std::clamp(1 - m_followUnderLerpCurve.At(distance), 0.0f, 1.0f);
    CameraController& controller = *CameraController::Instance();
    float velocity = 0;
    controller.setSecondaryProxyWeight(SmoothDamp(controller.getSecondaryProxyWeight(), target, velocity,
                                                  RollUnderSmoothTime, Time::Delta()));
}

// An obstacle ahead is measured from the camera's proxy. It is remembered, and then measured from the runner,
// so that the blend lasts until the obstacle is well behind.
float CameraStateMachine::DistanceToRollUnderObstacle() {
    constexpr float none = std::numeric_limits<float>::max();
    const Character* character = Team::RunningCharacter();
    const CameraProxy* proxy = CameraController::Instance()->MainProxy();
    if (!character || !character->TrackRunner() || !proxy) return none;

    glm::vec3& remembered = m_closestRollUnderObstaclePosition;
    if (const TrackObstacle* obstacle = FindRollUnderObstacle(*character, m_followUnderLerpCurve.EndTime())) {
        remembered = obstacle->Owner().Position();
        return HorizontalDistance(proxy->Owner().Position(), remembered);
    }
    if (remembered == glm::vec3(0)) return none;
    return HorizontalDistance(character->TrackRunner()->Position(), remembered);
}

} // namespace Zephrun
