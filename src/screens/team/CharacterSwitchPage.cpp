/*
 * Lets the player choose which team member runs next, with a time limit. Show resets the state,
 * announces the team size and starts the countdown in AutoSelect. The keyboard and the page's
 * bindings both choose through SelectCharacterInLane, which switches the character. The page
 * closes when the team's transition animation finishes or the run ends. m_selectionMade stops the
 * countdown and the keys after a choice, and m_hasRunEnded suppresses the event that the run
 * continues.
 */
#include "screens/team/CharacterSwitchPage.h"

#include "core/events/PQEventDispatch.h"
#include "platform/input/Input.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerStats.h"
#include "runner/character/CharacterLoader.h"
#include "runner/character/Team.h"
#include "screens/team/CharacterSpecificContent.h"
#include "screens/team/TeamSwapInformation.h"
#include "shell/EventNames.h"
#include "shell/flow/PauseSystem.h"

#include <cmath>

namespace Zephrun {

DESCRIBE(CharacterSwitchPage, OverlayPage, SelectCharacterInLane, TimeLeftFraction, WholeSecondsLeft,
         Event_EndRunning, m_onCharacterSelected, m_on2SlotSelection, m_on3SlotSelection,
         m_onFTUESelectionTimeOut, m_on2SlotSelectionTimeOut, m_on3SlotSelectionTimeOut, m_onFreezeFrame,
         m_onRunContinues, m_autoSelectTime, m_freezeFrameDelay, m_freezeFrameCharacterContent)

namespace {

// Counts the loaded team and not the profile's, which differs from an event's fixed line-up.
bool IsTeamOfTwo() { return CharacterLoader::Instance()->LoadedTeamSize() == 2; }

bool IsLaneEmpty(TrackPiece::Lane lane) {
    return Team::Instance()->GetCharacterType(lane) == CharacterDefines::Type::None;
}

} // namespace

// --- The page ---

void CharacterSwitchPage::OnCreate() {
    OverlayPage::OnCreate();
    PQEventDispatch::RegisterInterest(EventNames::EndRunning, this);
    StartRoutine(CloseWithTransition());
}

// The team may not exist yet when the page is created, so this waits frame by frame before it
// subscribes.
Routine CharacterSwitchPage::CloseWithTransition() {
    while (Team::IsNull()) co_await NextFrame();
    Team::Instance()->m_transitionOnAnimationFinished += {this, &CharacterSwitchPage::Close};
}

void CharacterSwitchPage::OnDestroy() {
    // The team may already be gone, and then there is nothing to unsubscribe from.
    if (Team* team = Team::Instance())
        team->m_transitionOnAnimationFinished -= {this, &CharacterSwitchPage::Close};
    OverlayPage::OnDestroy();
}

void CharacterSwitchPage::Show(const Value& parameters) {
    OverlayPage::Show(parameters);
    // The reset must come before AutoSelect starts, since a choice left over from the last showing
    // would end the countdown at once.
    m_selectionMade = m_hasRunEnded = false;
    m_timeOpen = 0;
    (IsTeamOfTwo() ? m_on2SlotSelection : m_on3SlotSelection).Raise();
    StartRoutine(AutoSelect());
}

void CharacterSwitchPage::Event_EndRunning(PlayerStateWriter&, const std::string&) {
    // Set before closing, so that HideComplete finds it and does not announce that the run
    // continues.
    m_hasRunEnded = true;
    Close();
}

void CharacterSwitchPage::Hide() {
    OverlayPage::Hide();
    FTUEManager::TutorialCompletedThisRun();
}

void CharacterSwitchPage::HideComplete() {
    OverlayPage::HideComplete();
    if (!m_hasRunEnded) m_onRunContinues.Raise();
}

// --- The choice ---

void CharacterSwitchPage::SelectCharacterInLane(int32_t lane) {
    using Lane = TrackPiece::Lane;
    if (lane < 0 || lane >= CharacterDefines::MaxLoadedCharacters) return;
    // When the left lane is empty, 0 means the member in the right lane. Other numbers are used as
    // lanes unchanged.
    const Lane chosen = lane == 0 && IsLaneEmpty(Lane::Left) ? Lane::Right : static_cast<Lane>(lane);
    if (IsLaneEmpty(chosen)) return;

    Team& team = *Team::Instance();
    const CharacterDefines::Type character = team.GetCharacterType(chosen);
    // The slot is recorded as it was passed in, but laneSelection gets the lane after the mapping
    // above. With an empty left lane, a choice of 0 records slot 0 and the right lane.
    TeamSwapInformation::SelectedSlot(lane);
    team.laneSelection = static_cast<int32_t>(chosen);
    // Only the first choice of a showing counts, and only if it changes the runner. The comparison
    // has to come before SwitchCharacter.
    if (character != team.CurrentCharacterType() && !m_selectionMade)
        PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::SwappedCharacters, 1);
    Team::SwitchCharacter(chosen);
    for (const Ref<CharacterSpecificContent>& content : m_freezeFrameCharacterContent)
        content->SetCharacter(character);
    m_onCharacterSelected.Raise();
    // A further choice still switches the character and raises the event above, but the freeze
    // frame is requested once for each showing.
    if (!std::exchange(m_selectionMade, true)) StartRoutine(RequestFreezeFrame());
}

Routine CharacterSwitchPage::RequestFreezeFrame() {
    co_await Seconds(m_freezeFrameDelay);
    m_onFreezeFrame.Raise();
}

Routine CharacterSwitchPage::AutoSelect() {
    while (!IsShowing()) co_await NextFrame(); // the cards take no input before
    while (!m_selectionMade && m_timeOpen < m_autoSelectTime) {
        m_timeOpen += Time::Delta();
        co_await NextFrame();
    }
    // The loop ends by a choice or by time. If a choice came in the last frame, it wins and no
    // time-out is announced.
    if (m_selectionMade) co_return;
    // No character is chosen here; the time-out is only announced. Any team size other than 2
    // takes the first event, and the tutorial matters only for a team of two.
    if (!IsTeamOfTwo())
        m_on3SlotSelectionTimeOut.Raise();
    else if (FTUEManager::ShowJunctionTutorial())
        m_onFTUESelectionTimeOut.Raise();
    else
        m_on2SlotSelectionTimeOut.Raise();
}

int32_t CharacterSwitchPage::WholeSecondsLeft() const {
    // Rounds up, so 2.1 seconds show as 3, and 0 appears only when no time is left.
    return static_cast<int32_t>(std::ceil(SecondsLeft()));
}

// --- The keyboard ---

void CharacterSwitchPage::OnFrame() {
    // Once a choice is made, the keys do nothing until the page is shown again.
    if (!IsShowing() || m_selectionMade || PauseSystem::IsGamePaused()) return;
    if (const std::optional<int32_t> lane = LaneForKey()) SelectCharacterInLane(*lane);
}

// An arrow chooses the member on its side; up and the space bar keep the runner. In a team of two, the runner
// stands on the right.
std::optional<int32_t> CharacterSwitchPage::LaneForKey() {
    // Without a key the optional is empty and equals none of the keys below, so the result is
    // empty too.
    const std::optional<Key> key = Input::CurrentKey();
    if (key == Key::Left) return 0;
    if (key == Key::Right) return IsTeamOfTwo() ? 1 : 2;
    if (key == Key::Up || key == Key::Space) return 1;
    return std::nullopt;
}

} // namespace Zephrun
