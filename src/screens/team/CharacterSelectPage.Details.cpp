// What the team builder shows about the character in the current slot.
#include "screens/team/CharacterSelectPage.h"
#include "platform/interface/Button.h"
#include "platform/interface/Image.h"
#include "platform/text/Format.h"
#include "presentation/tutorial/FTUEUIComponent.h"
#include "profile/characters/CharacterAbilityLevels.h"
#include "profile/characters/CharacterUnLocks.h"
#include "screens/team/CharacterSelectionButton.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "ui/carousel/Carousel.h"
#include "ui/store/ProductPriceHelper.h"
#include "ui/widgets/TeamColouriser.h"

namespace Zephrun {
namespace {

void UpdateTutorial(const Button& button) {
    if (auto* tutorial = button.Get<FTUEUIComponent>()) tutorial->UpdateActivation();
}

ProductPriceHelper* PriceAbove(const Ref<Object>& cost) {
    const Object* parent = cost ? cost->Parent() : nullptr;
    return parent ? parent->Get<ProductPriceHelper>() : nullptr;
}

} // namespace

void CharacterSelectPage::UpdateSlotInformation() {
    const bool isFilled = CurrentlySelectedCharacter() != Type::None;
    (isFilled ? m_onFilledSlotSelected : m_onEmptySlotSelected).Raise();
}

// The pips start again after each evolution, so an evolved character has none at first.
void CharacterSelectPage::ShowAbilityLevel() {
    constexpr int32_t pips = 5;
    const CharacterAbilityLevels* levels = CharacterAbilityLevels::Instance();
    const int32_t level = SelectedCharacterLevel();
    const int32_t count = levels ? levels->GetNumUpgradeLevels(CurrentlySelectedCharacter()) : 0;
    const int32_t full = count > 0 ? pips : 0;
    const int32_t filled = level < count - 1 ? (level + 1) % pips : full;
    for (int32_t i = 0; i < std::ssize(m_abilityLevelDisplay); ++i) {
        if (m_abilityLevelDisplay[i]) m_abilityLevelDisplay[i]->SetActive(i < filled);
    }
    SubAbility1ColourProperty.Set(level >= 6 ? SubAbility1UnLockedColour : SubAbility1LockedColour);
    SubAbility2ColourProperty.Set(level >= 11 ? SubAbility2UnLockedColour : SubAbility2LockedColour);
}

void CharacterSelectPage::RefreshUpgradeAbilityButton() {
    const CharacterAbilityLevels* levels = CharacterAbilityLevels::Instance();
    RefreshButtons(levels);
    if (levels) RefreshTexts(*levels);
}

void CharacterSelectPage::RefreshButtons(const CharacterAbilityLevels* levels) {
    const Type character = CurrentlySelectedCharacter();
    const bool isLocked = !CharacterUnLocks::GetIsUnlocked(character);
    const bool canUpgrade = !isLocked && levels && levels->CanUpgrade(character);
    m_purchaseCharacterButton.Set(isLocked);
    m_purchaseCharacterInteraction.Set(isLocked);
    m_abilityUpgradeButton.Set(canUpgrade);
    m_abilityEvolveButton.Set(false);
    if (isLocked) {
        if (ProductPriceHelper* price = PriceAbove(m_purchaseCharacterCost)) {
            price->SetProductID(CharacterDefines::GetProductName(character));
            price->RefreshFields();
        }
    } else {
        if (m_abilityUpgradeCost) m_abilityUpgradeCost->SetActive(canUpgrade);
        if (ProductPriceHelper* price = PriceAbove(m_abilityUpgradeCost); price && canUpgrade)
            price->RefreshFields();
        if (m_abilityUpgradeInteractive) {
            m_abilityUpgradeInteractive->interactable = canUpgrade;
            UpdateTutorial(*m_abilityUpgradeInteractive);
        }
    }
    if (m_infoButtonInteraction) {
        m_infoButtonInteraction->interactable = character != Type::None;
        UpdateTutorial(*m_infoButtonInteraction);
    }
}

void CharacterSelectPage::RefreshTexts(const CharacterAbilityLevels& levels) {
    const Type character = CurrentlySelectedCharacter();
    // The manager leaves a text as it is if it has nothing to say about the character.
    for (std::string* text :
         {&m_characterName, &m_coreAbilityName, &m_characterUpgradableAbilityName,
          &m_characterUpgradableAbilityNameShort, &m_characterUpgradableAbilityValue,
          &m_characterUpgradableAbilityValuePrefix, &m_characterScoreBonus, &m_characterNextLevelBenefit})
        text->clear();
    if (character != Type::None)
        m_characterName = PQLanguage::GetText(CharacterDefines::GetLocalisedName(character));
    levels.GetSignatureAbilityName(character, m_coreAbilityName);
    levels.GetUpgradableMultiplierName(character, m_characterUpgradableAbilityName);
    levels.GetUpgradableMultiplierNameShort(character, m_characterUpgradableAbilityNameShort);
    levels.GetUpgradableMultiplierValue(character, m_characterUpgradableAbilityValue);
    levels.GetUpgradableMultiplierValuePrefix(character, m_characterUpgradableAbilityValuePrefix);
    levels.GetScoreMultiplierPercentage(character, m_characterScoreBonus);
    if (levels.CanUpgrade(character)) {
        float next = 1;
        levels.GetNextUpgradableMultiplierValue(character, next);
        m_characterNextLevelBenefit =
            Format(PQLanguage::GetText(LanguageStringIdentifier::SCORE_MULTIPLIER_NEXT_PERCENTAGE),
                   static_cast<int32_t>((next - 1) * 100 + 0.5f));
    }
    m_characterPurchaseCost = ToText(CharacterUnLocks::GetCharacterCost(character), ",");
}

void CharacterSelectPage::UpdateBannerGradients() const {
    // The details are inactive until the event for a filled slot, which comes later.
    for (const auto* gradient : Owner().GetAllInSubtree<TeamColouriserGradient>(Object::Include::Inactive))
        gradient->Colourise(CurrentlySelectedCharacter());
}

void CharacterSelectPage::UpdateCarouselBorders() const {
    const Carousel* carousel = FindCarousel();
    if (!carousel) return;
    for (const Ref<Object>& tile : carousel->CarouselElements) {
        if (!tile) continue;
        int32_t slot = 0;
        auto* selection = tile->GetInSubtree<CharacterSelectionButton>();
        const bool isInTeam = selection && InTeam(selection->GetCharacter(), slot);
        if (selection) isInTeam ? selection->OnTeamAdded() : selection->OnTeamRemoved();
        if (auto* image = tile->Get<Button>() ? tile->Get<Image>() : nullptr)
            image->color = isInTeam ? m_charBorderColourInTeam : m_charBorderColourUnselected;
    }
}

} // namespace Zephrun
