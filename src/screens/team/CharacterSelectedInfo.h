#pragma once

#include "core/systems/MonoSingleton.h"
#include "platform/drawing/Color.h"
#include "shell/CharacterDefines.h"
#include "shell/text/LanguageStringIdentifierFwd.h"

namespace Zephrun {

class PlayerState;

// The character that the team builder and the dialog "character_select_info" show in detail. The selection
// is shared data, which the dialog only reads; the component has the colours of the dialog's levels.
class CharacterSelectedInfo : public MonoSingleton<CharacterSelectedInfo> {
    REFLECTED
public:
    // How one level of the list is drawn.
    struct AbilityLevelInfo {
        Color m_backgroundGradientStart = Black;
        Color m_backgroundGradientEnd = Black;
        Color m_lvlColor = Black;
        Color m_textColor = Black;
        Color m_valueGradientStart = Black;
        Color m_valueGradientEnd = Black;
    };

    // Ignored while the dialog is open or about to open. Its data then only changes if a profile is loaded.
    static void SelectedCharacter(CharacterDefines::Type character);

    static CharacterDefines::Type Type() { return Shared().s_character; }
    static LanguageStringIdentifier Name() { return Shared().s_name; }
    static const std::string& NameString() { return Shared().s_nameString; }
    static const std::string& AbilityShortDescription() { return Shared().s_abilityShortDescription; }
    static const std::string& ScoreBonusShortDescription() { return Shared().s_scoreBonusShortDescription; }
    // These two have one entry for each level.
    static const std::vector<std::string>& ScoreBonusValueLevels() { return Shared().s_scoreBonusValues; }
    static const std::vector<AbilityLevelInfo>& AbilitiesLevelsInfo() {
        return Shared().s_abilitiesLevelsValues;
    }
    static int32_t NextLevel() { return Shared().s_nextLevel; }
    static bool NextLevelSpecial() { return Shared().s_nextLevelSpecial; }
    static const std::string& PurchaseCharacterCost() { return Shared().s_purchaseCharacterCost; }
    static const std::string& UpgradeAbilityCost() { return Shared().s_upgradeAbilityCost; }
    // Counted from 0, like all levels here.
    static int32_t SelectedCharacterLevel();
    // Empty at the last level.
    static std::string NextLevelScoreBonusValue();
    // The XP for reaching an evolve level.
    static std::string XPvalue(int32_t level);

    // Reads the price of the character or, if the player owns it, of its next level.
    static void RefreshUpgradeAbilityButton();
    static void PurchaseCharacter();
    static void UpgradeAbilityLevel();
    // Selects the team builder's character again, if that page is loaded. Call it once no dialog is open.
    void DialogShutdown();

protected:
    void OnStart() override;

private:
    static constexpr Color Black = Color::Rgb(0x000000);

    struct Selection {
        Selection();

        CharacterDefines::Type s_character = CharacterDefines::Type::Velko;
        LanguageStringIdentifier s_name;
        std::string s_nameString = "Name";
        std::string s_abilityShortDescription = "Ability Description";
        std::string s_scoreBonusShortDescription;
        std::vector<std::string> s_scoreBonusValues;
        std::vector<AbilityLevelInfo> s_abilitiesLevelsValues;
        int32_t s_nextLevel = 0;
        bool s_nextLevelSpecial = false;
        std::string s_purchaseCharacterCost = "0";
        std::string s_upgradeAbilityCost = "0";
    };

    static Selection& Shared();
    static void Describe(CharacterDefines::Type character);
    void Event_PlayerStateLoadComplete(const PlayerState& state);
    void DescribeLevels(Selection& selection) const;
    AbilityLevelInfo ColoursOf(int32_t level, int32_t currentLevel) const;
    bool IsSpecial(int32_t level) const { return std::ranges::count(m_specialLevels, level) > 0; }

    std::vector<int32_t> m_specialLevels;

    Color m_abilityGradientNormalStart = Black;
    Color m_abilityGradientNormalEnd = Black;
    Color m_abilityColorLevelNormal = Black;
    Color m_abilityColorTextNormal = Black;
    Color m_abilityGradientValueNormalStart = Black;
    Color m_abilityGradientValueNormalEnd = Black;

    Color m_abilityGradientSpecialStart = Black;
    Color m_abilityGradientSpecialEnd = Black;
    Color m_abilityColorLevelSpecial = Black;
    Color m_abilityColorTextSpecial = Black;
    Color m_abilityGradientValueSpecialStart = Black;
    Color m_abilityGradientValueSpecialEnd = Black;

    Color m_abilityGradientOwnedStart = Black;
    Color m_abilityGradientOwnedEnd = Black;
    Color m_abilityColorLevelOwned = Black;
    Color m_abilityColorTextOwned = Black;
    Color m_abilityGradientValueOwnedStart = Black;
    Color m_abilityGradientValueOwnedEnd = Black;

    Color m_abilityGradientCurrentStart = Black;
    Color m_abilityGradientCurrentEnd = Black;
    Color m_abilityColorLevelCurrent = Black;
    Color m_abilityColorTextCurrent = Black;
    Color m_abilityGradientValueCurrentStart = Black;
    Color m_abilityGradientValueCurrentEnd = Black;

    Color m_abilityGradientNextStart = Black;
    Color m_abilityGradientNextEnd = Black;
    Color m_abilityColorLevelNext = Black;
    Color m_abilityColorTextNext = Black;
    Color m_abilityGradientValueNextStart = Black;
    Color m_abilityGradientValueNextEnd = Black;
};

} // namespace Zephrun
