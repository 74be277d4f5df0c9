/*
 * Drives the game towards a tutorial phase by choosing, round after round, who acts: the hand on
 * the pages, the prompts or the autopilot in a run, and a casual player when no menu phase is
 * active. PlayTo() passes runs to PlayRun(), and both turn to FollowHand(), which deals with
 * dialogs too. FollowHand() also records the places it has been to, which decide when the
 * interrupt is called and what HasVisited() answers.
 */
#include "tests/GuidedPlayer.h"

#include "platform/Errors.h"
#include "platform/interface/Image.h"
#include "platform/objects/Scene.h"
#include "platform/text/Format.h"
#include "profile/missions/Mission.h"
#include "profile/missions/MissionManager.h"
#include "shell/flow/GameFlow.h"
#include "tests/CasualPlayer.h"
#include "tests/TextFaults.h"
#include "tests/TutorialPlayer.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

using namespace Zephrun;

namespace {

bool IsGuided() { return (FTUEManager::ActivePhases() & FTUEManager::MenuPhases) != 0; }

bool HasOpenMission() {
    const MissionManager& missions = *MissionManager::Instance();
    return missions.IsFTUEActive() && !missions.GetCurrentMission(/*isChainA*/ true)->IsComplete();
}

// The same page in another phase is a new place. The page's name comes first because HasVisited()
// looks for it at the start.
std::string CurrentPlace() {
    const GuiPage* page = DialogSystem::Instance()->CurrentPage();
    if (!page) page = MenuSystem::Instance()->CurrentPage();
    return Format("{0} in {1}", page ? page->Identifier() : "nothing",
                  FTUEManager::ActivePhases() & FTUEManager::MenuPhases);
}

} // namespace

std::ptrdiff_t GuidedPlayer::CountHands() {
    return std::ranges::count_if(Scenes::FindAll<platform::Image>(), [](const auto* image) {
        return image->Owner().Name() == "tutorialTarget" && image->Owner().IsActiveInHierarchy();
    });
}

void GuidedPlayer::FollowHand() {
    m_game.WaitForPages();
    const bool isDialogOpen = !DialogSystem::Instance()->Empty();
    // A dialog may come without a hand, so there is no wait for one there, and a missing hand
    // means Back().
    if (!isDialogOpen) m_game.RunUntil([] { return CountHands() > 0; }, 20);
    m_game.RunFor(0.6);
    const std::ptrdiff_t hands = CountHands();
    if (hands == 0) { // the game has moved on by itself, or asks a question, which this player declines
        if (isDialogOpen) m_game.Back();
        return;
    }
    const std::string place = CurrentPlace();
    if (hands > 1) throw platform::Error(Format("{0} hands point at {1}", static_cast<int>(hands), place));
    for (const std::string& words : FindTextsBehind("hand"))
        throw platform::Error(Format("The hand hides \"{0}\" at {1}", words, place));
    // Counts over the player's whole life, not per place: the 200th step throws before it touches
    // anything.
    if (++m_steps == 200) throw platform::Error("The hand leads nowhere from " + place);
    // The first visit hands over to the interrupt and skips the touch; the next call finds the
    // place known and taps.
    if (m_visited.insert(place).second && m_interrupt) return m_interrupt();
    m_game.Tap("tutorialTarget");
}

void GuidedPlayer::PlayTo(Phase phase) {
    using enum GameDriver::ReviveChoice;
    while (!FTUEManager::IsPhaseComplete(phase)) {
        if (GameFlow::RunInitingOrInProgress()) {
            m_game.SetReviveChoice(Leave); // FollowHand answers
            PlayRun(phase);
            m_game.SetReviveChoice(GiveUp);
            continue;
        }
        GameDriver::SetJunctionInterval(8);
        if (IsGuided())
            FollowHand();
        else
            CasualPlayer(m_game).PlayRun();
    }
}

void GuidedPlayer::PlayRun(Phase phase) {
    // PlayTo() also gets here while the run is still being set up, when the loop below would end
    // at once.
    m_game.RunUntil([] { return GameFlow::RunInProgress(); });
    TutorialPlayer pupil(m_game);
    Autopilot pilot(m_game);
    while (GameFlow::RunInProgress() && !FTUEManager::IsPhaseComplete(phase)) {
        if (!DialogSystem::Instance()->Empty())
            FollowHand();
        else if (TutorialPlayer::IsAsked())
            pupil.Step();
        else if (HasOpenMission())
            pilot.Step();
        else
            m_game.RunFrame(); // without steering, the run ends soon
    }
}

bool GuidedPlayer::HasVisited(DialogPageIdentifier dialog) const {
    return std::ranges::any_of(m_visited, [name = platform::EnumName(dialog)](const std::string& place) {
        return place.starts_with(name);
    });
}
