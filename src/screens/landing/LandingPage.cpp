#include "screens/landing/LandingPage.h"

#include "platform/objects/Object.h"
#include "profile/PlayerState.h"
#include "publisher/adverts/InterstitialAdsManager.h"
#include "runner/character/CharacterLoader.h"
#include "screens/team/CharacterSlotSpecificContent.h"
#include "screens/team/TeamSwapInformation.h"
#include "ui/stacks/MenuSystem.h"
#include "ui/stacks/OverlaySystem.h"

namespace Zephrun {

DESCRIBE(LandingPage, MenuPage, StartGame, StartMission, m_characterSlots, m_useAlternateStartButtons,
         m_standardStartButtons, m_alternateStartButtons)

void LandingPage::OnCreate() {
    MenuPage::OnCreate();
    RefreshCharacters();
}

void LandingPage::Show(const Value& parameters) {
    MenuPage::Show(parameters);
    CharacterLoader::SetupDefault();
    // PENDING: SpriteSlotImageSelector, FTUEHelper. The sprite slots are not filled.
    RefreshCharacters();
    if (m_standardStartButtons) m_standardStartButtons->SetActive(!m_useAlternateStartButtons);
    if (m_alternateStartButtons) m_alternateStartButtons->SetActive(m_useAlternateStartButtons);
    InterstitialAdsManager::TryShowDialogs();
}

void LandingPage::Hide() {
    MenuPage::Hide();
    // The menu bar stays visible on every page except the splash page.
    if (MenuSystem::Instance()->NextPageID() == MenuPageIdentifier::splash)
        OverlaySystem::Instance()->HidePage(OverlayPageIdentifier::info);
}

void LandingPage::RefreshCharacters() {
    const PlayerState* profile = PlayerState::Instance();
    for (int32_t slot = 0; profile && slot < std::ssize(m_characterSlots); ++slot) {
        const CharacterDefines::Type character = profile->GetCharacterSlot(slot);
        TeamSwapInformation::UpdateTeam(slot, character);
        m_characterSlots[slot]->SetCharacter(character);
    }
    Owner().SendToSubtree("OnCharacterChange");
}

void LandingPage::Start(RunType run) {
    CharacterLoader::SetRegularCharacterLineUp();
    if (GameFlow* flow = GameFlow::Instance()) flow->GameStartSelected(run, nullptr);
}

} // namespace Zephrun
