#include "screens/team/CharacterSelectPage.h"

#include "core/events/PQEventDispatch.h"
#include "platform/interface/Button.h"
#include "profile/PlayerStateWriter.h"
#include "profile/characters/CharacterAbilityLevels.h"
#include "profile/characters/CharacterUnLocks.h"
#include "runner/character/CharacterLoader.h"
#include "screens/team/CharacterSelectedInfo.h"
#include "screens/team/CharacterSlotSpecificContent.h"
#include "screens/team/TeamSwapInformation.h"
#include "ui/carousel/Carousel.h"
#include "ui/commands/OpenPreviousMenuPage.h"
#include "ui/dialogs/DialogConfirmedPurchaseHelper.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"

namespace Zephrun {

DESCRIBE(CharacterSelectPage, MenuPage, CurrentCharacterSlot, CurrentlySelectedCharacter,
         SelectedCharacterLevel, IsFullyUpgraded, CurrentCharacterSlotChanged,
         DialogGeneralInformationConfirm, Event_PlayerStateLoadComplete, PurchaseCharacter,
         UpgradeAbilityLevel, OnUpgradeButton, UpdateCharacterSelected, m_characterName, m_coreAbilityName,
         m_characterUpgradableAbilityName, m_characterUpgradableAbilityNameShort,
         m_characterUpgradableAbilityValue, m_characterUpgradableAbilityValuePrefix, m_characterScoreBonus,
         m_characterNextLevelBenefit, m_characterPurchaseCost, m_abilityLevelDisplay,
         m_purchaseCharacterInteraction, m_purchaseCharacterButton, m_purchaseCharacterCost,
         m_abilityUpgradeButton, m_abilityUpgradeInteractive, m_abilityUpgradeCost, m_abilityEvolveButton,
         m_showRunnersButton, m_infoButtonInteraction, SubAbility1ColourProperty, SubAbility2ColourProperty,
         m_onShowCharacter, m_onFilledSlotSelected, m_onEmptySlotSelected, m_onUpgraded,
         SubAbility1LockedColour, SubAbility1UnLockedColour, SubAbility2LockedColour,
         SubAbility2UnLockedColour, m_charBorderColourUnselected, m_charBorderColourInTeam)

// --- Showing and hiding ---

void CharacterSelectPage::OnCreate() {
    MenuPage::OnCreate();
    Shared().Page = this;
    if (m_showRunnersButton)
        m_showRunnersButton->onClick.Add(this, &CharacterSelectPage::OnShowRunnersButtonClicked);
}

void CharacterSelectPage::OnStart() {
    MenuPage::OnStart();
    // The characters' levels are read first.
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateLoadComplete, this,
                                      PQEventDispatch::Priority::Low);
}

// A download has replaced the team. The edited one may have characters that the player no longer owns.
void CharacterSelectPage::Event_PlayerStateLoadComplete(const PlayerState&) {
    if (IsHidden()) return;
    ReadTeam();
    ShowTeam();
}

void CharacterSelectPage::Show(const Value& parameters) {
    MenuPage::Show(parameters);
    if (m_characterSlotSpecificContent.empty()) {
        for (auto* content : Owner().GetAllInSubtree<CharacterSlotSpecificContent>(Object::Include::Inactive))
            m_characterSlotSpecificContent.push_back(content);
        std::ranges::stable_sort(m_characterSlotSpecificContent, {},
                                 [](const auto& content) { return content->Slot(); });
    }
    CharacterLoader::SetupDefault();
    ReadTeam();
    m_onShowCharacter.Raise();
    ShowTeam();
}

void CharacterSelectPage::ReadTeam() {
    if (const PlayerState* profile = PlayerState::Instance()) {
        for (int32_t slot = 0; slot < std::ssize(m_characterSlots); ++slot)
            m_characterSlots[slot] = profile->GetCharacterSlot(slot);
    }
    m_characterSlotAtStart = m_characterSlots;
}

void CharacterSelectPage::ShowTeam() {
    SelectSlot(static_cast<int32_t>(ScreenSelectMode()));
    UpdateCarouselLocks();
    OnTeamChanged();
}

void CharacterSelectPage::Hide() {
    MenuPage::Hide();
    SaveTeamFromDoneButton();
}

// The player returns to the slot from which the button led away.
void CharacterSelectPage::OnShowRunnersButtonClicked() {
    Shared().s_lastScreenSelectMode = Shared().s_screenSelectMode;
    Shared().s_screenSelectMode = static_cast<SelectMode>(m_currentCharacterSlot);
}

Carousel* CharacterSelectPage::FindCarousel() const { return Owner().GetInSubtree<Carousel>(); }

void CharacterSelectPage::UpdateCarouselLocks() const {
    Carousel* carousel = FindCarousel();
    if (!carousel) return;
    carousel->UpdatePurchaseStatus();
    carousel->UpdateLockedStatus();
}

// --- The team ---

int32_t CharacterSelectPage::SelectedCharacterLevel() const {
    const CharacterAbilityLevels* levels = CharacterAbilityLevels::Instance();
    return levels ? levels->GetUpgradableLevel(CurrentlySelectedCharacter()) : 0;
}

bool CharacterSelectPage::IsFullyUpgraded() const {
    const CharacterAbilityLevels* levels = CharacterAbilityLevels::Instance();
    const Type character = CurrentlySelectedCharacter();
    return levels && character != Type::None && !levels->CanUpgrade(character);
}

bool CharacterSelectPage::InTeam(Type character, int32_t& slot) const {
    const auto found = std::ranges::find(m_characterSlots, character);
    if (found == m_characterSlots.end()) return false;
    slot = static_cast<int32_t>(found - m_characterSlots.begin());
    return true;
}

bool CharacterSelectPage::AnySelectedCharacterIsLocked() const {
    return !std::ranges::all_of(m_characterSlots, CharacterUnLocks::GetIsUnlocked);
}

void CharacterSelectPage::CurrentCharacterSlotChanged(int32_t slot) {
    if (slot != m_currentCharacterSlot) SelectSlot(slot);
}

void CharacterSelectPage::SelectSlot(int32_t slot) {
    m_currentCharacterSlot = std::clamp(slot, 0, CharacterDefines::MaxLoadedCharacters - 1);
    SetScreenSelectMode(static_cast<SelectMode>(m_currentCharacterSlot));
    if (Carousel* carousel = FindCarousel()) carousel->OnCharacterSlotChanged(CurrentlySelectedCharacter());
    ShowAbilityLevel();
    RefreshUpgradeAbilityButton();
    UpdateBannerGradients();
    UpdateSlotInformation();
    UpdateTeamView();
    Owner().SendToSubtree("OnCharacterChange");
    UpdateCharacterSelected();
}

void CharacterSelectPage::AddToCurrentSlot(Type character) {
    UpdateCharacterSlots(character);
    UpdateCarouselLocks();
    UpdateSlotInformation();
}

void CharacterSelectPage::UpdateCharacterSlots(Type character) {
    Type& current = m_characterSlots[m_currentCharacterSlot];
    int32_t slot = 0;
    if (InTeam(character, slot)) {
        if (current == character || current == Type::None) return;
        std::swap(current, m_characterSlots[slot]);
    } else {
        const Type displaced = std::exchange(current, character);
        if (displaced != Type::None && GetEmptySlot(slot)) m_characterSlots[slot] = displaced;
    }
    OnTeamChanged();
}

void CharacterSelectPage::OnTeamChanged() {
    for (const auto& content : m_characterSlotSpecificContent) {
        if (content) content->Refresh();
    }
    UpdateTeamView();
    ShowAbilityLevel();
    RefreshUpgradeAbilityButton();
    UpdateBannerGradients();
    UpdateCarouselBorders();
    UpdateCharacterSelected();
    Owner().SendToSubtree("OnCharacterChange");
}

void CharacterSelectPage::UpdateTeamView() const {
    for (int32_t slot = 0; slot < std::ssize(m_characterSlots); ++slot)
        TeamSwapInformation::UpdateTeam(slot, m_characterSlots[slot]);
    TeamSwapInformation::SelectedSlot(m_currentCharacterSlot);
}

void CharacterSelectPage::UpdateCharacterSelected() {
    CharacterSelectedInfo::SelectedCharacter(CurrentlySelectedCharacter());
}

void CharacterSelectPage::SaveTeam(PlayerStateWriter* writer) {
    m_characterSlotAtStart = m_characterSlots;
    if (writer) return writer->PlayerState.SetCharacterSlots(m_characterSlots);
    PlayerStateWriter own("SaveCharacterSlots");
    own.PlayerState.SetCharacterSlots(m_characterSlots);
    own.Dispose();
}

void CharacterSelectPage::SaveTeamFromDoneButton() {
    PlayerStateWriter writer("SaveTeamFromDoneButton");
    SaveTeam(&writer);
    writer.Dispose();
}

void CharacterSelectPage::StoreChanges() {
    if (m_characterSlots != m_characterSlotAtStart && !PlayerStateWriter::TransationActive())
        SaveTeam(nullptr);
}

void CharacterSelectPage::DialogGeneralInformationConfirm() {
    m_characterSlots = m_characterSlotAtStart;
    OnTeamChanged();
    OpenPreviousMenuPage::OpenPreviousPage();
}

// --- Purchases ---

void CharacterSelectPage::PurchaseCharacter() {
    UpdateTeamView();
    CharacterUnLocks::PurchaseCharacter(CurrentlySelectedCharacter(), false);
}

void CharacterSelectPage::UpdatePurchaseState(Type character) {
    if (CharacterSelectPage* page = Instance()) page->AddPurchasedCharacter(character);
    DialogConfirmedPurchase::DisplayProperties dialog;
    dialog.m_characterSpriteLabelID = CharacterDefines::GetLocalisedName(character);
    dialog.m_character = character;
    DialogConfirmedPurchaseHelper::GetCharacterAbilityStrings(character, dialog);
    DialogConfirmedPurchaseHelper::OpenDialogConfirmedPurchase(dialog);
}

void CharacterSelectPage::AddPurchasedCharacter(Type character) {
    AddToCurrentSlot(character);
    RefreshUpgradeAbilityButton();
    if (Carousel* carousel = FindCarousel()) carousel->OnCharacterSlotChanged(character);
}

void CharacterSelectPage::UpgradeAbilityLevel() {
    UpdateTeamView();
    Upgrade(CurrentlySelectedCharacter());
}

void CharacterSelectPage::OnUpgradeButton() {
    if (CharacterSelectedInfo::NextLevelSpecial())
        DialogSystem::Instance()->ShowPage(DialogPageIdentifier::character_select_info);
    else
        UpgradeAbilityLevel();
}

void CharacterSelectPage::Upgrade(Type character) {
    CharacterAbilityLevels* levels = CharacterAbilityLevels::Instance();
    if (!levels) return;
    levels->UpgradeAbility(character, character, [character] {
        CharacterSelectPage* page = Instance();
        if (!page) return;
        page->UpgradeConfirmed();
        // Some levels are celebrated in a dialog, which covers the page and has a fanfare of its own.
        const bool isCelebrated = DialogSystem::Instance()->IsPageOpen(DialogPageIdentifier::upgrade_confirm);
        if (!isCelebrated && character == page->CurrentlySelectedCharacter()) page->m_onUpgraded.Raise();
    });
}

void CharacterSelectPage::UpgradeConfirmed() {
    OnTeamChanged();
    UpdateCarouselLocks(); // an evolution gives XP, which can unlock characters
}

void CharacterSelectPage::GetEvolvePoint(int32_t& point) const {
    const CharacterAbilityLevels* levels = CharacterAbilityLevels::Instance();
    if (!levels) return;
    const int32_t level = SelectedCharacterLevel();
    if (level == levels->firstAbilityLockedLevel + 1)
        point = 1;
    else if (level == levels->secondAbilityLockedLevel + 1)
        point = 2;
}

} // namespace Zephrun
