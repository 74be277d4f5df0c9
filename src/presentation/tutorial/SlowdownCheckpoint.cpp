#include "presentation/tutorial/SlowdownCheckpoint.h"

#include "content/placeables/PlaceablePool.h"
#include "content/scoring/Dashing.h"
#include "core/events/PQEventDispatch.h"
#include "platform/objects/Time.h"
#include "profile/PlayerStats.h"
#include "runner/character/Team.h"
#include "runner/input/SimpleGestureMonitor.h"
#include "shell/flow/PauseSystem.h"
#include "shell/time/TimeScaler.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/OverlaySystem.h"

namespace Zephrun {

DESCRIBE(SlowdownCheckpoint, Component, m_tutorialEndCheckpoint, m_DialogueBeforeSlowDownTime, m_slowDownTime,
         m_endOnDash, m_endOnSwipeLeft, m_endOnSwipeRight, m_endOnSwipeUp, m_endOnSwipeDown, m_ignoreLane1,
         m_ignoreLane2, m_ignoreLane3, m_SetToMiddleLane, m_CancelDashOnEnter,
         m_ignoreIfActionPerformedThisRun, m_rewindTextCyclers, Event_EndRunning)

namespace {

void ShowPrompt(OverlayPageIdentifier page) {
    if (!OverlaySystem::Instance()->IsOpen(page)) OverlaySystem::Instance()->ShowPage(page);
}

bool HappenedThisRun(PlayerStats::Stat stat) { return PlayerStats::GetStat(stat) > 0; }

} // namespace

SlowdownCheckpoint* SlowdownCheckpoint::Spawn(const SlowdownCheckpoint& source, vxPrefabPool& pools,
                                              Object& parent) {
    static PlaceablePool s_checkpointPool("SlowdownCheckpoint");
    auto* checkpoint = s_checkpointPool.Spawn<SlowdownCheckpoint>(pools, parent);
    if (checkpoint) checkpoint->CopySettings(source);
    return checkpoint;
}

void SlowdownCheckpoint::CopySettings(const SlowdownCheckpoint& source) {
    s_class.CopyFields(&source, this);
    m_ftueEvent = Get<FTUEActionTelemetryEvent>();
    if (m_ftueEvent) m_ftueEvent->CopySettings(source.Get<FTUEActionTelemetryEvent>());
    m_active = m_wasEntered = m_ForceJumpNextFrame = m_ForceRollNextFrame = false;
}

// --- The runner enters ---

void SlowdownCheckpoint::OnPlayerEnter() {
    // A roll changes the runner's collider, which then touches the same checkpoint again. That must neither
    // repeat the lesson nor save the locks that the lesson itself has set.
    if (m_wasEntered) return;
    if (IsIgnoredBy(*Team::RunningCharacter())) return;
    if (m_ignoreIfActionPerformedThisRun && WasActionPerformed()) return;
    m_wasEntered = true;
    if (m_tutorialEndCheckpoint) FTUEManager::TutorialCompletedThisRun();

    if (!m_endOnDash || !Dashing::IsDashing()) {
        if (m_endOnDash) Dashing::Instance()->FillDashMeter();
        m_active = true;
        m_timer = 0;
    }
    if (m_CancelDashOnEnter) Dashing::Instance()->CancelDash();
    if (m_rewindTextCyclers) PQEventDispatch::GenerateEvent(EventNames::RewindTutorialMessage);

    m_locksBackup = FTUEManager::Locks();
    // The lane change must not be made before the prompt asks for it.
    FTUEManager::SetLeftDisabled(m_endOnSwipeLeft);
    FTUEManager::SetRightDisabled(m_endOnSwipeRight);
    PQEventDispatch::RegisterInterest(EventNames::EndRunning, this);
}

bool SlowdownCheckpoint::IsIgnoredBy(const Character& character) const {
    const std::optional<TrackPiece::Lane> lane = character.CurrentLane();
    return (lane == TrackPiece::Lane::Left && m_ignoreLane1) ||
           (lane == TrackPiece::Lane::Middle && m_ignoreLane2) ||
           (lane == TrackPiece::Lane::Right && m_ignoreLane3);
}

bool SlowdownCheckpoint::WasActionPerformed() const {
    using enum PlayerStats::Stat;
    return (m_endOnDash && HappenedThisRun(UsedDash_Run)) ||
           ((m_endOnSwipeLeft || m_endOnSwipeRight) && HappenedThisRun(ChangedLane_Run)) ||
           (m_endOnSwipeUp && HappenedThisRun(JumpedInTheAir_Run)) ||
           (m_endOnSwipeDown && HappenedThisRun(UsedRoll_Run));
}

// --- Waiting for the move ---

void SlowdownCheckpoint::OnFrame() {
    if (!m_active || PauseSystem::IsGamePaused()) return;
    if (m_ForceJumpNextFrame) return PerformJump();
    if (m_ForceRollNextFrame) return PerformRoll();
    if (!m_tutorialEndCheckpoint) SlowDown();
    if (TimeScaler::Game() <= 0 && m_endOnDash && !Dashing::Instance()->CanDash()) return GiveUp();
    if (IsMoveMade()) return Complete();
    ShowPrompts();
}

void SlowdownCheckpoint::SlowDown() {
    const float before = m_timer;
    const float standstill = m_DialogueBeforeSlowDownTime + m_slowDownTime;
    m_timer = std::clamp(before + Time::UnscaledDelta(), 0.0f, standstill);
    if (m_timer <= m_DialogueBeforeSlowDownTime) return;
    if (before <= m_DialogueBeforeSlowDownTime) AllowOnlyTheMove();
    if (!m_endOnDash) Dashing::Instance()->CancelRequest(); // a dash would rule out the move
    TimeScaler::SetGame(1 - (m_timer - m_DialogueBeforeSlowDownTime) / m_slowDownTime);
    // A finger that is still down from the last lesson may make this move on its way back. It may not before
    // the standstill, because a hand that has just made the last lesson's move can still be returning.
    if (before < standstill && m_timer >= standstill && !IsMoveMade())
        SimpleGestureMonitor::Instance().ForgetLastSwipe();
}

void SlowdownCheckpoint::AllowOnlyTheMove() const {
    FTUEManager::Locks() = {!m_endOnSwipeLeft, !m_endOnSwipeRight, !m_endOnSwipeUp, !m_endOnSwipeDown};
    if (m_SetToMiddleLane) Team::RunningCharacter()->TrackRunner()->ForceMoveToLane(TrackPiece::Lane::Middle);
}

void SlowdownCheckpoint::ShowPrompts() const {
    if (m_endOnSwipeLeft) ShowPrompt(OverlayPageIdentifier::gesture_left);
    if (m_endOnSwipeRight) ShowPrompt(OverlayPageIdentifier::gesture_right);
    if (m_endOnSwipeUp) ShowPrompt(OverlayPageIdentifier::gesture_up);
    if (m_endOnSwipeDown) ShowPrompt(OverlayPageIdentifier::gesture_down);
    if (m_endOnDash) ShowPrompt(OverlayPageIdentifier::ftue_text_box);
}

bool SlowdownCheckpoint::IsMoveMade() const {
    const SimpleGestureMonitor& gestures = SimpleGestureMonitor::Instance();
    return (m_endOnDash && Dashing::IsDashing()) || (m_endOnSwipeLeft && gestures.SwipeLeftDetected()) ||
           (m_endOnSwipeRight && gestures.SwipeRightDetected()) ||
           (m_endOnSwipeUp && gestures.SwipeUpDetected()) ||
           (m_endOnSwipeDown && gestures.SwipeDownDetected());
}

// --- The end of the lesson ---

void SlowdownCheckpoint::Complete() {
    TimeScaler::SetGame(1);
    Team::RunningCharacter()->MainTrackMovementController().ObeyNextSwipe();
    // A lane change that was taught stays unlocked. The player may have made it before the slow-down began,
    // when it was still locked.
    FTUEManager::InputLocks& locks = FTUEManager::Locks();
    locks.Left = m_locksBackup.Left && locks.Left && !m_endOnSwipeLeft;
    locks.Right = m_locksBackup.Right && locks.Right && !m_endOnSwipeRight;
    m_ForceJumpNextFrame = m_endOnSwipeUp;
    m_ForceRollNextFrame = m_endOnSwipeDown && !m_endOnSwipeUp;
    // The runner must not react to the same swipe as well.
    locks.Jump = m_ForceJumpNextFrame || m_locksBackup.Jump;
    locks.Roll = m_ForceRollNextFrame || m_locksBackup.Roll;
    if (!m_ForceJumpNextFrame && !m_ForceRollNextFrame) m_active = false;
    ClosePrompts();
    if (m_ftueEvent) m_ftueEvent->TriggerFTUEActionTelemetryEvent();
}

void SlowdownCheckpoint::PerformJump() {
    FTUEManager::SetJumpDisabled(false);
    Team::RunningCharacter()->MainTrackMovementController().JumpIfPossible();
    FTUEManager::SetJumpDisabled(m_locksBackup.Jump);
    Finish();
}

void SlowdownCheckpoint::PerformRoll() {
    Character& character = *Team::RunningCharacter();
    FTUEManager::SetRollDisabled(false);
    if (!character.isInAir()) {
        character.MainTrackMovementController().RollIfPossible();
    } else {
        character.MainTrackMovementController().SlamIfPossible();
        if (Team::Instance()->CurrentCharacterType() == CharacterDefines::Type::Brakka &&
            FTUEManager::ShowBrakkaTutorial())
            OverlaySystem::Instance()->ShowPage(OverlayPageIdentifier::brakka_slam);
    }
    FTUEManager::SetRollDisabled(m_locksBackup.Roll);
    Finish();
}

// The game must not stand still forever because the runner cannot dash here.
void SlowdownCheckpoint::GiveUp() {
    TimeScaler::SetGame(1);
    FTUEManager::Locks() = m_locksBackup;
    ClosePrompts();
    Finish();
}

// The road behind the runner is removed, with a lesson that slows down too gently to end before that.
void SlowdownCheckpoint::OnDisable() {
    Component::OnDisable();
    if (!m_active) return;
    if (m_tutorialEndCheckpoint)
        Finish();
    else
        GiveUp();
}

void SlowdownCheckpoint::Finish() {
    m_active = m_ForceJumpNextFrame = m_ForceRollNextFrame = false;
    PQEventDispatch::UnregisterInterest(EventNames::EndRunning, this);
}

void SlowdownCheckpoint::ClosePrompts() {
    using enum OverlayPageIdentifier;
    for (const OverlayPageIdentifier prompt :
         {ftue_text_box, gesture_left, gesture_right, gesture_up, gesture_down})
        OverlaySystem::Instance()->HidePage(prompt);
}

void SlowdownCheckpoint::Event_EndRunning(PlayerStateWriter&, const std::string&) {
    Finish();
    TimeScaler::SetGame(1);
    ClosePrompts();
}

} // namespace Zephrun
