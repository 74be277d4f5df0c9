#include "screens/landing/LandingPage.h"

#include "core/events/PQEventDispatch.h"
#include "platform/objects/Object.h"
#include "presentation/tutorial/FTUEHelper.h"
#include "profile/PlayerState.h"
#include "profile/SpriteInventory.h"
#include "publisher/adverts/InterstitialAdsManager.h"
#include "runner/character/CharacterLoader.h"
#include "screens/sprites/SpriteImageSelector.h"
#include "screens/team/CharacterSlotSpecificContent.h"
#include "screens/team/TeamSwapInformation.h"
#include "ui/stacks/MenuSystem.h"

namespace Zephrun {

DESCRIBE(LandingPage, MenuPage, StartGame, StartMission, Event_PlayerStateLoadComplete, m_characterSlots,
         m_useAlternateStartButtons, m_standardStartButtons, m_alternateStartButtons)

void LandingPage::OnCreate() {
    MenuPage::OnCreate();
    FindSpriteSlots();
    RefreshCharacters();
}

void LandingPage::OnStart() {
    MenuPage::OnStart();
    // The inventory replaces its sprites first.
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateLoadComplete, this,
                                      PQEventDispatch::Priority::Low);
}

// The first download of a known player usually arrives while this page is open.
void LandingPage::Event_PlayerStateLoadComplete(const PlayerState&) {
    RefreshCharacters();
    for (const Ref<SpriteSlotImageSelector>& slot : m_spriteSlots) slot->Refresh();
}

void LandingPage::Show(const Value& parameters) {
    MenuPage::Show(parameters);
    CharacterLoader::SetupDefault();
    RefreshCharacters();
    SetupSpriteSlots();
    if (m_standardStartButtons) m_standardStartButtons->SetActive(!m_useAlternateStartButtons);
    if (m_alternateStartButtons) m_alternateStartButtons->SetActive(m_useAlternateStartButtons);
    InterstitialAdsManager::TryShowDialogs();
}

void LandingPage::FindSpriteSlots() {
    for (auto* slot : Owner().GetAllInSubtree<SpriteSlotImageSelector>(Object::Include::Inactive)) {
        if (!slot->Get<FTUEHelper>()) m_spriteSlots.push_back(slot);
    }
}

void LandingPage::SetupSpriteSlots() {
    for (const Ref<SpriteSlotImageSelector>& slot : m_spriteSlots) SetupSprite(*slot, slot->Slot());
}

void LandingPage::SetupSprite(SpriteSlotImageSelector& widget, int32_t slot) {
    if (SpriteInstance* sprite = SpriteInventory::GetSpriteInSlot(slot))
        widget.SetSprite(sprite->shared_from_this(), true);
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
