#include "runner/swap/CharacterSwapController.h"

#include "core/events/PQEventDispatch.h"
#include "platform/objects/Time.h"
#include "runner/character/CharacterDefaultParameters.h"
#include "runner/character/Team.h"

DESCRIBE_STATES(Zephrun::CharacterSwapController::State, Idle, Prepare, Running, Following, Leaving, Arriving,
                OffScreen, SmoothIntoInactive)

namespace Zephrun {
namespace {

LightweightTransform MiddleLanePose() {
    return Team::RunningCharacter()->TrackRunner()->getLaneTransform(TrackPiece::Lane::Middle);
}

glm::quat RunnerRotation() { return Team::RunningCharacter()->Owner().Rotation(); }

} // namespace

DESCRIBE_RECORD(CharacterSwapControllerParameters, m_fallBackDistance, m_leavingCurve, m_arrivingCurve,
                m_swapOffsetFromCenterLane, m_characterSwapTime)
DESCRIBE(CharacterSwapControllerParametersOverride, Component, m_characterSwapParameters)
DESCRIBE(CharacterSwapController, Component, StartSwap, Deactivate, Activate, StartArriving, StartLeaving,
         Event_StartRunning, Enter_Prepare, Enter_Running, Enter_Arriving, Update_Arriving, Enter_Following,
         Update_Following, Enter_Leaving, Update_Leaving, Enter_OffScreen, Enter_SmoothIntoInactive,
         Update_SmoothIntoInactive)

void CharacterSwapController::OnCreate() {
    m_character = Get<CharacterBase>();
    m_parameters = &CharacterDefaultParameters::Select(
        Owner(), &CharacterSwapControllerParametersOverride::m_characterSwapParameters,
        &CharacterDefaultParameters::m_characterSwapControllerParameters);
    m_stateMachine.emplace(*this);
    m_leavingPattern = CurveRunner(m_parameters->m_leavingCurve);
    m_arrivingPattern = CurveRunner(m_parameters->m_arrivingCurve);
    PQEventDispatch::RegisterInterest(EventNames::StartRunning, this);
}

void CharacterSwapController::OnDestroy() { PQEventDispatch::UnregisterAllInterests(this); }

void CharacterSwapController::OnStep() {
    if (m_character->Hibernate()) return;
    m_stateMachine->UpdateStateChanges();
    m_stateMachine->Update();
}

void CharacterSwapController::StartSwap() {
    // A member that has hibernated since an abandoned swap can still be in this state.
    m_stateMachine->SetState(State::Prepare, /*retriggerIfSame*/ true);
    if (IsRunningCharacter()) return;
    // The member is shown before its next physics step, and its own piece of track is long gone.
    m_character->MainTrackMovementController().TakeSeatOf(
        Team::RunningCharacter()->MainTrackMovementController());
    DisableControllers();
    Owner().SetPosition(BackPosition());
}

bool CharacterSwapController::hasFinishedSwapping() const {
    return m_stateMachine->getState() == (IsRunningCharacter() ? State::Running : State::Following);
}

// --- States ---

void CharacterSwapController::Enter_Prepare() {
    TrackRunner& runner = *m_character->MainTrackMovementController().TrackRunner();
    runner.SetIncreaseSpeed(false);
    if (!IsRunningCharacter()) return StartArriving();
    runner.ForceMoveToLane(TrackPiece::Lane::Middle);
    Activate();
}

void CharacterSwapController::Enter_Running() {
    m_character->MainTrackMovementController().TrackRunner()->SetIncreaseSpeed(true);
}

void CharacterSwapController::Enter_Arriving() {
    DisableControllers();
    m_arrivingPattern.Reset();
    m_character->AnimationController().TriggerJoinTeam();
}

void CharacterSwapController::Update_Arriving() {
    m_arrivingPattern.Update();
    Move(glm::mix(BackPosition(), SidePosition(), m_arrivingPattern.Evaluate()), RunnerRotation());
    if (m_arrivingPattern.Finished()) m_stateMachine->SetState(State::Following);
}

void CharacterSwapController::Enter_Following() {
    DisableControllers();
    if (IsRunningCharacter()) m_character->MainTrackMovementController().SetEnabled(true);
}

void CharacterSwapController::Update_Following() {
    Move(SidePosition(), MiddleLanePose().m_orientation);
    m_character->AnimationController().SetSpeedProgress(
        Team::RunningCharacter()->MainTrackMovementController().SpeedMultiplier());
}

void CharacterSwapController::Update_Leaving() {
    m_leavingPattern.Update();
    Owner().SetPosition(glm::mix(SidePosition(), BackPosition(), m_leavingPattern.Evaluate()));
    if (m_leavingPattern.Finished()) m_stateMachine->SetState(State::OffScreen);
}

void CharacterSwapController::Enter_OffScreen() { m_character->SetHibernate(true); }

void CharacterSwapController::Update_SmoothIntoInactive() {
    m_timer += Time::Delta();
    const float blend = std::clamp(m_timer / m_parameters->m_characterSwapTime, 0.0f, 1.0f);
    Move(glm::mix(MiddleLanePose().m_location, SidePosition(), blend), RunnerRotation());
    if (blend >= 1) m_stateMachine->SetState(State::Following);
}

// --- Places ---

bool CharacterSwapController::IsRunningCharacter() const {
    return m_character.Get() == Team::RunningCharacter();
}

glm::vec3 CharacterSwapController::SidePosition() const {
    glm::vec3 offset = m_parameters->m_swapOffsetFromCenterLane;
    // Not by the type, which an event's team may have twice.
    if (Team::Instance()->getStartLane(*m_character) == TrackPiece::Lane::Left) offset.x = -offset.x;
    return MiddleLanePose().m_location + RunnerRotation() * offset;
}

glm::vec3 CharacterSwapController::BackPosition() const {
    return SidePosition() - MiddleLanePose().Forwards() * m_parameters->m_fallBackDistance;
}

void CharacterSwapController::DisableControllers() {
    m_character->MainTrackMovementController().SetEnabled(false);
    m_character->AnimationController().SetEnabled(false);
}

void CharacterSwapController::Move(const glm::vec3& position, const glm::quat& rotation) {
    Body* body = m_character->CharacterRigidBody();
    if (!body) return Owner().SetPose(position, rotation);
    body->MovePosition(position);
    body->MoveRotation(rotation);
}

} // namespace Zephrun
