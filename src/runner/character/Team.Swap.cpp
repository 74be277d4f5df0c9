// The team swap in a junction's tunnel.

#include "runner/character/Team.h"

#include "content/scoring/Dashing.h"
#include "core/events/PQEventDispatch.h"
#include "core/objects/Utilities.h"
#include "platform/objects/Random.h"
#include "presentation/camera/CameraController.h"
#include "presentation/tutorial/FTUEManager.h"
#include "runner/character/CharacterLoader.h"
#include "runner/swap/CharacterSwapController.h"
#include "shell/time/TimeScaler.h"
#include "track/builder/TracksManager.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/OverlaySystem.h"

namespace Zephrun {
namespace {

// In seconds of game time.
constexpr float swapLineUpTime = 2;
constexpr float switchPageCoverTime = 0.1f; // the page must cover the screen by then
constexpr float swapSettleTime = 1;

} // namespace

void Team::StartTeamSwap() {
    if (!m_swap.IsRunning()) m_swap = StartRoutine(Swap());
}

void Team::SwitchCharacter(TrackPiece::Lane lane) {
    if (NotNull() && Instance()->m_swapState == SwapState::Selecting)
        Instance()->m_selectedIndex = static_cast<int32_t>(lane);
}

Routine Team::Swap() {
    Routine lineUp = LineUp();
    co_await lineUp;
    Routine selection = WaitForSelection();
    co_await selection;
    // The models are loaded for this choice, so a later one must not count.
    const TrackPiece::Lane choice = SettleChoice();
    Routine loading = LoadNextZone();
    co_await loading;

    // Read before HandOverTo exchanges the slots; afterwards the same lane would give the former
    // runner.
    const CharacterDefines::Type chosen = GetCharacterType(choice);
    const auto tutorial = FTUEManager::ShowCharacterTutorial(chosen) ? chosen : CharacterDefines::Type::None;
    TracksManager::Instance()->GenerateTunnelExit(*CurrentCharacter()->TrackRunner()->GetCurrentSegment(),
                                                  tutorial);
    CameraController::SetCameraEnabled(true);
    m_swapState = SwapState::Ending;
    co_await NextFrame();

    // Comes before the callback and the events below, so that CurrentCharacter() already returns
    // the chosen character for their listeners.
    HandOverTo(choice);
    m_transitionOnAnimationFinished.Invoke();
    co_await NextFrame();
    PQEventDispatch::GenerateEvent(EventNames::TeamSwapCharacterSelected);
    co_await Seconds(swapSettleTime);

    m_swapState = SwapState::None;
    PQEventDispatch::GenerateEvent(EventNames::EndTeamSwap);
    if (tutorial == CharacterDefines::Type::Brakka) Dashing::Instance()->DepleteDashMeter();
}

Routine Team::LineUp() {
    OverlaySystem::Instance()->HidePage(OverlayPageIdentifier::ingameHUD);
    // Without input the player cannot begin another lane change, so the wait below ends with the
    // one in progress.
    CurrentCharacter()->SetEnableInput(false);
    while (CurrentCharacter()->TrackRunner()->ChangingLanes()) co_await NextFrame();

    CurrentCharacter()->AnimationController().Reset();
    m_swapState = SwapState::Starting;
    ForEachMember([](Character& member, TrackPiece::Lane lane) { member.StartTeamSwap(lane); });
    co_await Seconds(swapLineUpTime);
}

Routine Team::WaitForSelection() {
    // Must be cleared before the state admits a new choice, or the choice of the last swap would
    // count for this one.
    m_selectedIndex = UnselectedIndex;
    m_swapState = SwapState::Selecting;
    // Set before the page opens, so that the freeze frame of a very quick choice is not missed.
    m_waitingForFreeze = true;
    OverlaySystem::Instance()->ShowPage(OverlayPageIdentifier::ingame_switch);
    co_await Seconds(switchPageCoverTime);

    ForEachMember([](Character& member, TrackPiece::Lane) {
        member.MainTrackMovementController().SetTrackerPaused(true);
        member.Owner().SendToSubtree("Deactivate");
    });
    CameraController::SetCameraEnabled(false);
    while (m_selectedIndex == UnselectedIndex || m_waitingForFreeze) co_await NextFrame();
}

// Returns a lane that holds a character, and makes it the one that the loader gives the full model.
TrackPiece::Lane Team::SettleChoice() {
    // HasMember rejects empty slots and numbers outside the array alike, so the draw repeats until
    // a lane with a character comes up.
    if (TracksManager::Instance()->m_debugAutoRunResetDiffAndAutoSelectChar) {
        do m_selectedIndex = Random::Range(0, static_cast<int>(Slots));
        while (!HasMember(m_selectedIndex));
    }
    // The choice of an empty lane, such as 2 in a team with only a middle character, falls back to
    // the current runner in lane 1.
    if (!HasMember(m_selectedIndex)) m_selectedIndex = static_cast<int32_t>(TrackPiece::Lane::Middle);
    laneSelection = m_selectedIndex;
    return static_cast<TrackPiece::Lane>(m_selectedIndex);
}

Routine Team::LoadNextZone() {
    TimeScaler::FreezeGame();
    ReloadMembers();
    PQEventDispatch::GenerateEvent(EventNames::ChangeZone);
    // Counts real seconds, because game time stands still here. The freeze lasts for the longer of
    // the two waits: with a minimum of 1 second, tracks that load in 0.4 seconds still give 1
    // second, and tracks that need 3 give about 3.
    Routine freezeFrame = Utilities::WaitForRealSeconds(m_freezeFrameMinimumDuration);
    co_await freezeFrame;
    while (TracksManager::Instance()->IsLoading()) co_await NextFrame();
    TimeScaler::UnfreezeGame();
}

// The loader may replace any member. A replaced character stays until the end of the frame.
void Team::ReloadMembers() {
    // Taken before the reload, which may put another object in the middle slot. The old runner is
    // still needed below as the source for the other members.
    Character& runner = *CurrentCharacter();
    CharacterLoader::Instance()->UpdateCharacters();
    ForEachMember([&](Character& member, TrackPiece::Lane lane) {
        // The reload has just turned on the input of the middle character through
        // InitialiseCharacters, so it is turned off again.
        member.SetEnableInput(false);
        if (&member == &runner) return;
        member.MainTrackMovementController().TakeSeatOf(runner.MainTrackMovementController());
        // Uses laneSelection because m_selectedIndex can still change: the state remains Selecting
        // during the loading.
        if (static_cast<int32_t>(lane) == laneSelection) member.TakeModesOf(runner);
    });
}

void Team::HandOverTo(TrackPiece::Lane choice) {
    // The lanes are those before the exchange, so this loop must run first. With choice 2 the
    // chosen character then moves to slot 1 and the former runner to slot 2; with choice 1 nothing
    // moves.
    ForEachMember([&](Character& member, TrackPiece::Lane lane) {
        member.SetActive(lane == choice);
        member.MainTrackMovementController().SetTrackerPaused(false);
    });
    SwapCharacterSlots(choice, TrackPiece::Lane::Middle);
    AttachCameraDummy();
}

void Team::AbandonSwap() {
    m_swapState = SwapState::None;
    StopRoutines();
    // The routine may have been stopped inside LoadNextZone, whose own unfreeze is then never
    // reached.
    TimeScaler::UnfreezeGame();
}

// --- Sending the team mates away ---

void Team::StartTeamMatesLeaving(float waitTime) { StartRoutine(TeamMatesLeave(waitTime)); }

Routine Team::TeamMatesLeave(float waitTime) {
    co_await Seconds(waitTime);
    ForEachMember([](Character& member, TrackPiece::Lane lane) {
        if (lane != TrackPiece::Lane::Middle) member.SwapController()->StartLeaving();
    });
    // ReloadMembers left the input of the whole team off; this gives it back to the new runner.
    CurrentCharacter()->SetEnableInput(true);
    AttachCameraDummy();
}

// --- Members ---

bool Team::HasMember(int32_t slot) const {
    if (slot < 0 || slot >= std::ssize(m_characters)) return false;
    const CharacterData& member = m_characters[static_cast<std::size_t>(slot)];
    // Both tests matter: ResetCurrentCharacters clears the type but leaves the character, and a
    // model without a Character component gives a slot with a type but no character.
    return member.m_type != CharacterDefines::Type::None && member.m_character;
}

template <class Action>
void Team::ForEachMember(Action action) {
    for (int32_t slot = 0; slot < std::ssize(m_characters); ++slot) {
        if (HasMember(slot))
            action(*m_characters[static_cast<std::size_t>(slot)].m_character, TrackPiece::Lane{slot});
    }
}

} // namespace Zephrun
