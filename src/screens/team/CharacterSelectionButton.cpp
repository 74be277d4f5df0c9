/*
 * Decides what a click on a character's tile does, from whether the character is owned and which
 * XP level the player has, and raises the tile's events when the character joins or leaves the
 * team.
 */
#include "screens/team/CharacterSelectionButton.h"

#include "profile/PlayerState.h"
#include "profile/characters/CharacterUnLocks.h"
#include "runner/character/TeamSwapCharacterInformation.h"
#include "screens/team/CharacterSelectPage.h"
#include "screens/team/CharacterSelectedInfo.h"
#include "ui/carousel/Carousel.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"

namespace Zephrun {

DESCRIBE(CharacterSelectionButton, Component, OnClick, m_character, m_onTeamAdded, m_onTeamRemoved)

void CharacterSelectionButton::OnClick() {
    if (CharacterUnLocks::GetIsUnlocked(m_character)) {
        // The page may be missing. The carousel then still marks this tile as selected.
        if (CharacterSelectPage* page = CharacterSelectPage::Instance()) page->AddToCurrentSlot(m_character);
        if (auto* carousel = Owner().GetInAncestors<Carousel>())
            carousel->SetCarouselElementSelected(Owner());
        return;
    }
    const PlayerState* profile = PlayerState::Instance();
    const TeamSwapCharacterInformation* information = CharacterDefines::GetCharacterInfo(m_character);
    // Reaching the unlock level exactly is enough. Without a profile or character information, the
    // character counts as locked.
    if (profile && information && profile->GetXPLevel() >= information->m_unlocksAtLevel) {
        // The selection must be set before the dialog is shown, because it is ignored once the
        // dialog is about to open.
        CharacterSelectedInfo::SelectedCharacter(m_character);
        DialogSystem::Instance()->ShowPage(DialogPageIdentifier::character_select_info);
    } else {
        DialogSystem::Instance()->ShowPage(DialogPageIdentifier::character_locked_info);
    }
}

void CharacterSelectionButton::Enter(TeamState state, EventList& event) {
    // The exchange stores the new state and returns the old one, so a repeated call raises
    // nothing. The first call does raise its event, as Uninitialised differs from both other
    // states.
    if (std::exchange(m_teamState, state) != state) event.Raise();
}

} // namespace Zephrun
