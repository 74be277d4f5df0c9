#include "shell/flow/PauseSystem.h"

#include "core/events/PQEventDispatch.h"
#include "core/objects/Utilities.h"
#include "runner/character/Team.h"
#include "shell/flow/GameFlow.h"
#include "shell/time/TimeDelta.h"
#include "shell/time/TimeScaler.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"
#include "ui/stacks/OverlaySystem.h"

namespace Zephrun {

DESCRIBE(PauseSystem, MonoSingleton<PauseSystem>, m_unpauseDuration, Event_EndRunning)

namespace {

// While the player decides about a revive, the run stands still, and the choice continues or ends it.
bool IsReviveOnOffer() {
    const Character* runner = Team::RunningCharacter();
    return runner && runner->MainTrackMovementController().IsWaitingForRevive();
}

} // namespace

void PauseSystem::OnStart() {
    PQEventDispatch::RegisterInterest(EventNames::EndRunning, this, PQEventDispatch::Priority::Lowest);
    DialogSystem::Instance()->OnSystemOpened.Add(this, &PauseSystem::PauseCoveredRun);
}

void PauseSystem::OnDestroy() {
    DialogSystem::Instance()->OnSystemOpened.Remove(this, &PauseSystem::PauseCoveredRun);
    MonoSingleton::OnDestroy();
}

// --- Pausing ---

void PauseSystem::RequestPause(bool showQuitOption) {
    // The HUD outlasts its run by a moment. Nothing would end a pause that began then.
    if (!GameFlow::RunInProgress() || IsReviveOnOffer()) return;
    StopCountdown();
    m_isPaused = true;
    m_showQuitButton = showQuitOption;
    StartRoutine(OpenPausePage());
    PQEventDispatch::GenerateEvent(EventNames::OnGamePause);
    TimeScaler::SetPause(0);
}

// A pause page that is still closing, or is about to, would leave no way to resume.
Routine PauseSystem::OpenPausePage() {
    MenuSystem& menus = *MenuSystem::Instance();
    while (IsWaitingForResume() && menus.IsTransitioning()) co_await NextFrame();
    if (IsWaitingForResume() && menus.Empty()) menus.MoveToPage(MenuPageIdentifier::pause);
}

bool PauseSystem::IsWaitingForResume() const {
    return m_isPaused && !m_isUnpausing && GameFlow::RunInProgress();
}

void PauseSystem::PauseUnattendedRun() {
    const DialogSystem& dialogs = *DialogSystem::Instance();
    // After a suspension, only a run that will soon go on by itself still needs a pause. The advert for a
    // revive also suspends the game while a dialog closes, but its player is still there.
    m_isPauseDue &= GameFlow::Instance()->RunIniting() || (dialogs.IsTransitioning() && !IsReviveOnOffer());
    // During a countdown, the pause page is at most still closing.
    const bool isOnPage = !m_isUnpausing && !MenuSystem::Instance()->Empty();
    if (!isOnPage && dialogs.Empty()) RequestPause(false);
}

void PauseSystem::OnFrame() {
    if (m_isPauseDue) PauseUnattendedRun();
}

void PauseSystem::PauseCoveredRun() {
    if (!DialogSystem::Instance()->Empty()) RequestPause(true);
}

// --- Resuming ---

void PauseSystem::RequestUnpause() {
    if (IsWaitingForResume()) m_unpausing = StartRoutine(Unpause());
}

void PauseSystem::ForceUnpauseCountdown() {
    StopCountdown();
    TimeScaler::SetPause(0);
    m_unpausing = StartRoutine(Unpause());
}

void PauseSystem::StopCountdown() {
    // The overlay stays for a moment after its countdown has finished.
    OverlaySystem::Instance()->HidePage(OverlayPageIdentifier::ingame_countdown);
    if (std::exchange(m_isUnpausing, false)) m_unpausing.Stop();
}

// The overlay closes itself. A long frame counts as little here as in its clip, or the run would go on before
// the last digit.
Routine PauseSystem::Unpause() {
    m_isUnpausing = true;
    while (!DialogSystem::Instance()->Empty()) co_await NextFrame();
    MenuSystem::Instance()->CloseAllPages();
    OverlaySystem::Instance()->ShowPage(OverlayPageIdentifier::ingame_countdown);
    for (float passed = 0; passed < m_unpauseDuration; passed += TimeDelta::Independent())
        co_await NextFrame();
    TimeScaler::SetPause(1);
    m_isPaused = m_isUnpausing = false;
    PQEventDispatch::GenerateEvent(EventNames::OnGameUnpause);
}

// --- Ending the run ---

void PauseSystem::RequestQuit() {
    // The pause page stays open until the results replace it, and a second press must not end the run again.
    if (m_isUnpausing || !GameFlow::RunInProgress()) return;
    GameFlow::EndRun("Quit Run", GameFlow::EndReason::Cancelled);
    PQEventDispatch::GenerateEvent(EventNames::OnGameUnpause);
    m_isPaused = false;
}

void PauseSystem::Event_EndRunning(PlayerStateWriter&, const std::string&) {
    StopCountdown();
    StartRoutine(RestoreTimeAfterRun());
}

Routine PauseSystem::RestoreTimeAfterRun() {
    constexpr float delay = 0.5f; // real seconds; the results page covers the run by then
    Routine wait = Utilities::WaitForRealSeconds(delay);
    co_await wait;
    TimeScaler::SetPause(1);
    // A run can end in the frame in which it is paused. That pause must not last into the next run.
    if (std::exchange(m_isPaused, false)) PQEventDispatch::GenerateEvent(EventNames::OnGameUnpause);
}

} // namespace Zephrun
