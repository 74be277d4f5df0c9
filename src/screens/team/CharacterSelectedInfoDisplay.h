#pragma once

#include "screens/team/CharacterSelectedInfo.h"

namespace platform {
class ScrollView;
class Text;
} // namespace platform

namespace Zephrun {

// The content of the dialog "character_select_info". It shows the selection of CharacterSelectedInfo, from
// which the dialog's bindings read through this component.
class CharacterSelectedInfoDisplay : public Component {
    REFLECTED
public:
    using Info = CharacterSelectedInfo;

    const std::string& NameString() const { return Info::NameString(); }
    const std::string& AbilityShortDescription() const { return Info::AbilityShortDescription(); }
    const std::string& ScoreBonusShortDescription() const { return Info::ScoreBonusShortDescription(); }
    const std::vector<std::string>& ScoreBonusValueLevels() const { return Info::ScoreBonusValueLevels(); }
    const std::string& PurchaseCharacterCost() const { return Info::PurchaseCharacterCost(); }
    const std::string& UpgradeAbilityCost() const { return Info::UpgradeAbilityCost(); }
    int32_t SelectedCharacterLevel() const { return Info::SelectedCharacterLevel(); }
    std::string NextLevelScoreBonusValue() const { return Info::NextLevelScoreBonusValue(); }
    // True for a character that the player can buy during the tutorial.
    bool IsFirstPurchase() const;
    bool IsAtLastLevel() const { return NextLevelScoreBonusValue().empty(); }

    // The dialog must close before it buys something, because its data does not change while it is open.
    void PurchaseCharacter() { Info::PurchaseCharacter(); }
    void UpgradeAbilityLevel() { Info::UpgradeAbilityLevel(); }
    void DialogShutdown() { Info::Instance()->DialogShutdown(); }
    // Shows the button that fits the selected character.
    void RefreshUpgradeAbilityButton();
    void UpdateBannerGradients();

protected:
    void OnCreate() override;
    void OnEnable() override;

private:
    void Event_PlayerStateLoadComplete(const PlayerState& state);
    void ScrollToCurrentLevel();

    std::vector<Ref<Object>> m_characterBackgrounds; // indexed by character id
    Ref<Object> m_purchaseCharacterButton;
    Ref<Object> m_abilityUpgradeButton;
    Ref<Object> m_nextLevelInfo;
    Ref<Object> m_krrBalanceInfo;
    Ref<platform::Text> m_krrBalanceAmount;
    Ref<platform::ScrollView> m_scroll;
};

// One level in the list of the dialog. It hides a level that the character does not have.
class CharacterSelectedInfoAbilityLevel : public Component {
    REFLECTED
public:
    int32_t Level() const { return m_level + 1; }
    const std::string& ScoreBonusShortDescription() const {
        return CharacterSelectedInfo::ScoreBonusShortDescription();
    }
    std::string ScoreBonusValue() const;
    std::string XPBonusValue() const { return CharacterSelectedInfo::XPvalue(m_level); }
    bool ShowsXP() const;

    Color AbilitiesLevelsBackgroundGradientStart() const { return Colours().m_backgroundGradientStart; }
    Color AbilitiesLevelsBackgroundGradientEnd() const { return Colours().m_backgroundGradientEnd; }
    Color AbilitiesLevelsColor() const { return Colours().m_lvlColor; }
    Color AbilitiesLevelsColorText() const { return Colours().m_textColor; }
    Color AbilitiesLevelsValueGradientStart() const { return Colours().m_valueGradientStart; }
    Color AbilitiesLevelsValueGradientEnd() const { return Colours().m_valueGradientEnd; }

protected:
    void OnCreate() override;

private:
    bool Exists() const;
    CharacterSelectedInfo::AbilityLevelInfo Colours() const;

    int32_t m_level = 0;
};

} // namespace Zephrun
