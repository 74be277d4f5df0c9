/*
 * Fills the character dialog from the shared selection whenever its content is enabled: OnEnable
 * scrolls the list, picks the background, recolours the banners and chooses the visible buttons
 * and boxes. When a profile has loaded, the component switches its owner off and on so that the
 * same path runs again. The rows of the list are components of their own. Each reads the same
 * selection at its own index and hides itself if the selection has no such level.
 */
#include "screens/team/CharacterSelectedInfoDisplay.h"

#include "core/events/PQEventDispatch.h"
#include "platform/interface/Layout.h"
#include "platform/interface/ScrollView.h"
#include "platform/interface/Text.h"
#include "platform/text/Format.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerState.h"
#include "profile/characters/CharacterAbilityLevels.h"
#include "profile/characters/CharacterUnLocks.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "ui/widgets/TeamColouriser.h"

namespace Zephrun {

DESCRIBE(CharacterSelectedInfoDisplay, Component, NameString, AbilityShortDescription,
         ScoreBonusShortDescription, PurchaseCharacterCost, UpgradeAbilityCost, SelectedCharacterLevel,
         NextLevelScoreBonusValue, IsFirstPurchase, IsAtLastLevel, PurchaseCharacter, UpgradeAbilityLevel,
         DialogShutdown, RefreshUpgradeAbilityButton, UpdateBannerGradients, Event_PlayerStateLoadComplete,
         m_characterBackgrounds, m_purchaseCharacterButton, m_abilityUpgradeButton, m_nextLevelInfo,
         m_krrBalanceInfo, m_krrBalanceAmount, m_scroll)
DESCRIBE(CharacterSelectedInfoAbilityLevel, Component, Level, ScoreBonusShortDescription, ScoreBonusValue,
         XPBonusValue, ShowsXP, AbilitiesLevelsBackgroundGradientStart, AbilitiesLevelsBackgroundGradientEnd,
         AbilitiesLevelsColor, AbilitiesLevelsColorText, AbilitiesLevelsValueGradientStart,
         AbilitiesLevelsValueGradientEnd, m_level)

bool CharacterSelectedInfoDisplay::IsFirstPurchase() const {
    // Ownership is tested first, so the tutorial is not asked about the price of a character that
    // the player already has.
    return !CharacterUnLocks::GetIsUnlocked(Info::Type()) &&
           FTUEManager::HelpsToPay(CharacterUnLocks::GetCharacterCost(Info::Type()));
}

void CharacterSelectedInfoDisplay::OnCreate() {
    Component::OnCreate();
    // The selection is described first.
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateLoadComplete, this,
                                      PQEventDispatch::Priority::Lowest);
}

// The content reads the selection only when it appears.
void CharacterSelectedInfoDisplay::Event_PlayerStateLoadComplete(const PlayerState&) {
    // Switching off first is what makes OnEnable run again and read the new selection.
    Owner().SetActive(false);
    Owner().SetActive(true);
}

void CharacterSelectedInfoDisplay::OnEnable() {
    ScrollToCurrentLevel();
    // The backgrounds are indexed by the character's id and not by the value of its type. An id
    // outside the list matches no entry, which leaves all the backgrounds hidden.
    const auto id = static_cast<std::size_t>(CharacterDefines::GetCharacterID(Info::Type()));
    for (std::size_t i = 0; i < m_characterBackgrounds.size(); ++i) {
        if (m_characterBackgrounds[i]) m_characterBackgrounds[i]->SetActive(i == id);
    }
    UpdateBannerGradients();
    RefreshUpgradeAbilityButton();
    if (m_krrBalanceAmount) m_krrBalanceAmount->text = ToText(PlayerState::Instance()->KorrinRings(), ",");

    // This reads the state that RefreshUpgradeAbilityButton has just set, so that call must stay
    // above. Without a purchase button, the character counts as not for sale.
    const bool isForSale = m_purchaseCharacterButton && m_purchaseCharacterButton->IsActive();
    // At most one of the two boxes below appears: the balance if the next level is special,
    // otherwise the plain information. At the last level the bonus text is empty, and both stay
    // hidden.
    const bool showsNext = !isForSale && !NextLevelScoreBonusValue().empty();
    if (m_nextLevelInfo) m_nextLevelInfo->SetActive(showsNext && !Info::NextLevelSpecial());
    if (m_krrBalanceInfo) m_krrBalanceInfo->SetActive(showsNext && Info::NextLevelSpecial());
}

void CharacterSelectedInfoDisplay::ScrollToCurrentLevel() {
    if (!m_scroll || !m_scroll->content) return;
    // The list gets its height from its layout, which has not run yet.
    if (auto* list = m_scroll->content->Get<Layout>()) list->LayOutNow();
    const int32_t last = CharacterAbilityLevels::Instance()->GetNumUpgradeLevels(Info::Type()) - 1;
    // Levels count from 0, so the last of 5 levels is 4, and level 1 gives 1 / 4 = 0.25. The
    // position runs the other way, from 1 at the first level to 0 at the last, so the list goes to
    // 0.75. A character with a single level would divide by zero and gets 0 instead.
    const float scrolled = last > 0 ? static_cast<float>(SelectedCharacterLevel()) / last : 0;
    m_scroll->SetPosition({m_scroll->Position().x, 1 - scrolled});
}

// The two buttons exclude each other, because one needs a character that is not owned and the
// other an owned one. An owned character that cannot be upgraded shows neither.
void CharacterSelectedInfoDisplay::RefreshUpgradeAbilityButton() {
    const bool isOwned = CharacterUnLocks::GetIsUnlocked(Info::Type());
    if (m_purchaseCharacterButton) m_purchaseCharacterButton->SetActive(!isOwned);
    if (m_abilityUpgradeButton) {
        m_abilityUpgradeButton->SetActive(isOwned &&
                                          CharacterAbilityLevels::Instance()->CanUpgrade(Info::Type()));
    }
}

void CharacterSelectedInfoDisplay::UpdateBannerGradients() {
    // Inactive banners are included, so that one which is switched on later already has the
    // colours of this character.
    for (const auto* banner : Owner().GetAllInSubtree<TeamColouriserGradient>(Object::Include::Inactive))
        banner->Colourise(Info::Type());
}

// --- A level ---

// Runs before the dialog's OnEnable, which lays out the list.
void CharacterSelectedInfoAbilityLevel::OnCreate() {
    if (!Exists()) Owner().SetActive(false);
}

bool CharacterSelectedInfoAbilityLevel::Exists() const {
    // With 5 levels, the indices 0 to 4 exist and 5 does not. The cast turns a negative index into
    // a huge one, which fails the test too.
    return static_cast<std::size_t>(m_level) < CharacterSelectedInfo::AbilitiesLevelsInfo().size();
}

std::string CharacterSelectedInfoAbilityLevel::ScoreBonusValue() const {
    // Exists() measures the list of colours, while the index goes into the list of bonus values.
    // Both must therefore keep one entry for each level.
    return Exists() ? CharacterSelectedInfo::ScoreBonusValueLevels()[m_level] : "";
}

bool CharacterSelectedInfoAbilityLevel::ShowsXP() const { return !ProgressLadderManager::IsAtEnd(); }

CharacterSelectedInfo::AbilityLevelInfo CharacterSelectedInfoAbilityLevel::Colours() const {
    // A row without a level gets a default AbilityLevelInfo, in which each colour is black,
    // instead of reading past the end.
    return Exists() ? CharacterSelectedInfo::AbilitiesLevelsInfo()[m_level]
                    : CharacterSelectedInfo::AbilityLevelInfo();
}

} // namespace Zephrun
