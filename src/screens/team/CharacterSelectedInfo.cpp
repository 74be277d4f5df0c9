#include "screens/team/CharacterSelectedInfo.h"

#include "core/events/PQEventDispatch.h"
#include "platform/text/Format.h"
#include "profile/characters/CharacterAbilityLevels.h"
#include "profile/characters/CharacterUnLocks.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "runner/character/TeamSwapCharacterInformation.h"
#include "screens/team/BonusPercentage.h"
#include "screens/team/CharacterSelectPage.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"

namespace Zephrun {

DESCRIBE(CharacterSelectedInfo, MonoSingleton<CharacterSelectedInfo>, DialogShutdown,
         Event_PlayerStateLoadComplete, m_specialLevels, m_abilityGradientNormalStart,
         m_abilityGradientNormalEnd, m_abilityColorLevelNormal, m_abilityColorTextNormal,
         m_abilityGradientValueNormalStart, m_abilityGradientValueNormalEnd, m_abilityGradientSpecialStart,
         m_abilityGradientSpecialEnd, m_abilityColorLevelSpecial, m_abilityColorTextSpecial,
         m_abilityGradientValueSpecialStart, m_abilityGradientValueSpecialEnd, m_abilityGradientOwnedStart,
         m_abilityGradientOwnedEnd, m_abilityColorLevelOwned, m_abilityColorTextOwned,
         m_abilityGradientValueOwnedStart, m_abilityGradientValueOwnedEnd, m_abilityGradientCurrentStart,
         m_abilityGradientCurrentEnd, m_abilityColorLevelCurrent, m_abilityColorTextCurrent,
         m_abilityGradientValueCurrentStart, m_abilityGradientValueCurrentEnd, m_abilityGradientNextStart,
         m_abilityGradientNextEnd, m_abilityColorLevelNext, m_abilityColorTextNext,
         m_abilityGradientValueNextStart, m_abilityGradientValueNextEnd)

CharacterSelectedInfo::Selection::Selection() : s_name(LanguageStringIdentifier::NAME_VELKO) {}

CharacterSelectedInfo::Selection& CharacterSelectedInfo::Shared() { return Engine::State<Selection>(); }

// --- Selecting ---

void CharacterSelectedInfo::OnStart() {
    // The characters' levels are read first.
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateLoadComplete, this,
                                      PQEventDispatch::Priority::Low);
}

// Another dialog may cover this one while the profile is replaced. It then returns with the new levels and
// prices.
void CharacterSelectedInfo::Event_PlayerStateLoadComplete(const PlayerState&) {
    if (DialogSystem::Instance()->IsPageInStack(DialogPageIdentifier::character_select_info))
        Describe(Type());
}

void CharacterSelectedInfo::SelectedCharacter(CharacterDefines::Type character) {
    const DialogSystem& dialogs = *DialogSystem::Instance();
    const PageId dialog = DialogPageIdentifier::character_select_info;
    if (dialogs.CurrentPageID() != dialog && dialogs.NextPageID() != dialog) Describe(character);
}

void CharacterSelectedInfo::Describe(CharacterDefines::Type character) {
    Selection& selection = Shared();
    selection.s_character = character;
    selection.s_nextLevelSpecial = false;
    const CharacterSelectedInfo* view = Instance();
    if (character != CharacterDefines::Type::None && view) {
        selection.s_name = CharacterDefines::GetLocalisedName(character);
        selection.s_nameString = PQLanguage::GetText(selection.s_name);
        selection.s_abilityShortDescription =
            PQLanguage::GetText(CharacterDefines::GetLocalisedSignatureAbility(character, true, false));
        view->DescribeLevels(selection);
        if (auto* information = view->Get<TeamSwapCharacterInformation>()) {
            information->UpdateCharacter(character);
            view->Owner().SendToSubtree("OnCharacterChange", character);
        }
    }
    RefreshUpgradeAbilityButton();
}

void CharacterSelectedInfo::DescribeLevels(Selection& selection) const {
    const CharacterAbilityLevels& abilities = *CharacterAbilityLevels::Instance();
    const CharacterDefines::Type character = selection.s_character;
    const int32_t currentLevel = abilities.GetUpgradableLevel(character);
    selection.s_nextLevel = currentLevel + 1;
    selection.s_scoreBonusShortDescription =
        PQLanguage::GetText(abilities.GetUpgradableMultiplierNameShortStringId(character));
    selection.s_scoreBonusValues.clear();
    selection.s_abilitiesLevelsValues.clear();
    for (int32_t level = 0; level < abilities.GetNumUpgradeLevels(character); ++level) {
        const auto id = static_cast<std::size_t>(CharacterDefines::GetCharacterID(character));
        const auto& data = abilities.m_CharacterAbilityLevelsAmounts[id];
        selection.s_scoreBonusValues.push_back(BonusPercentage(data.GetScoreMultiplierAtLevel(level)));
        selection.s_abilitiesLevelsValues.push_back(ColoursOf(level, currentLevel));
        if (level == selection.s_nextLevel) selection.s_nextLevelSpecial = IsSpecial(level);
    }
}

CharacterSelectedInfo::AbilityLevelInfo CharacterSelectedInfo::ColoursOf(int32_t level,
                                                                         int32_t currentLevel) const {
    const AbilityLevelInfo special{m_abilityGradientSpecialStart,      m_abilityGradientSpecialEnd,
                                   m_abilityColorLevelSpecial,         m_abilityColorTextSpecial,
                                   m_abilityGradientValueSpecialStart, m_abilityGradientValueSpecialEnd};
    AbilityLevelInfo colours;
    if (level < currentLevel) {
        colours = {m_abilityGradientOwnedStart,      m_abilityGradientOwnedEnd,
                   m_abilityColorLevelOwned,         m_abilityColorTextOwned,
                   m_abilityGradientValueOwnedStart, m_abilityGradientValueOwnedEnd};
    } else if (level == currentLevel) {
        colours = {m_abilityGradientCurrentStart,      m_abilityGradientCurrentEnd,
                   m_abilityColorLevelCurrent,         m_abilityColorTextCurrent,
                   m_abilityGradientValueCurrentStart, m_abilityGradientValueCurrentEnd};
    } else if (level == currentLevel + 1) {
        colours = {m_abilityGradientNextStart,      m_abilityGradientNextEnd,
                   m_abilityColorLevelNext,         m_abilityColorTextNext,
                   m_abilityGradientValueNextStart, m_abilityGradientValueNextEnd};
    } else if (IsSpecial(level)) {
        return special;
    } else {
        return {m_abilityGradientNormalStart,      m_abilityGradientNormalEnd,
                m_abilityColorLevelNormal,         m_abilityColorTextNormal,
                m_abilityGradientValueNormalStart, m_abilityGradientValueNormalEnd};
    }
    if (IsSpecial(level)) {
        colours.m_valueGradientStart = special.m_valueGradientStart;
        colours.m_valueGradientEnd = special.m_valueGradientEnd;
    }
    return colours;
}

// --- Reading ---

int32_t CharacterSelectedInfo::SelectedCharacterLevel() {
    return CharacterAbilityLevels::Instance()->GetUpgradableLevel(Type());
}

std::string CharacterSelectedInfo::NextLevelScoreBonusValue() {
    const Selection& selection = Shared();
    const auto next = static_cast<std::size_t>(selection.s_nextLevel);
    return next < selection.s_scoreBonusValues.size() ? selection.s_scoreBonusValues[next] : "";
}

std::string CharacterSelectedInfo::XPvalue(int32_t level) {
    const CharacterAbilityLevels& abilities = *CharacterAbilityLevels::Instance();
    using Ladder = ProgressLadderManager;
    return ToText(level == abilities.firstAbilityLockedLevel    ? Ladder::CharacterFirstEvolveXP()
                  : level == abilities.secondAbilityLockedLevel ? Ladder::CharacterSecondEvolveXP()
                                                                : Ladder::CharacterFinalEvolveXP(),
                  ",");
}

// --- Buying ---

void CharacterSelectedInfo::RefreshUpgradeAbilityButton() {
    Selection& selection = Shared();
    const CharacterAbilityLevels& abilities = *CharacterAbilityLevels::Instance();
    if (!CharacterUnLocks::GetIsUnlocked(selection.s_character))
        selection.s_purchaseCharacterCost =
            ToText(CharacterUnLocks::GetCharacterCost(selection.s_character), ",");
    else if (abilities.CanUpgrade(selection.s_character))
        selection.s_upgradeAbilityCost =
            ToText(abilities.CalcNextAbilityLevelCost(selection.s_character), ",");
}

void CharacterSelectedInfo::PurchaseCharacter() { CharacterUnLocks::PurchaseCharacter(Type(), false); }

void CharacterSelectedInfo::UpgradeAbilityLevel() { CharacterSelectPage::Upgrade(Type()); }

void CharacterSelectedInfo::DialogShutdown() {
    if (CharacterSelectPage* builder = CharacterSelectPage::Instance()) builder->UpdateCharacterSelected();
}

} // namespace Zephrun
