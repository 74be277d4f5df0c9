#include "runner/character/TeamSwapCharacterInformation.h"

#include "profile/PlayerState.h"
#include "runner/character/CharacterInformationController.h"
#include "runner/character/Team.h"
#include "screens/team/CharacterSelectedInfo.h"

namespace Zephrun {

DESCRIBE(TeamSwapCharacterInformation, Component, m_gradientStart, m_gradientEnd, m_characterAccentColor,
         m_panelBaseColour, m_junctionImage, m_backgroundImage, m_characterImage, m_characterButtonImage,
         m_unlocksAtLevel, m_character, m_name, m_abilityDescription, m_abilityShortDescription,
         m_abilityLongDescription, m_abilityUpgradeDescription, m_scoreBonusDescription,
         m_scoreBonusShortDescription, m_scoreBonusLongDescription, m_scoreMultiplierType,
         m_progressLaddderPanelColours, m_progressLaddderRewardColours, m_usedInGame, Character, Name,
         AbilityDescription, AbilityShortDescription, AbilityLongDescription, UpgradeAbilityDescription,
         ScoreBonusDescription, ScoreBonusShortDescription, ScoreBonusLongDescription, scoreMultiplierType,
         JunctionImage, BackgroundImage, GradientStart, GradientEnd, AccentColour, GetLevel, UpdateCharacter)

void TeamSwapCharacterInformation::OnEnable() {
    // The controller's own entries are the source of the data, so they never follow a character.
    if (!Owner().GetInAncestors<CharacterInformationController>()) {
        const CharacterDefines::Type type = CharacterToShow();
        if (type != CharacterDefines::Type::None) UpdateCharacter(type);
    }
    Owner().SendToSubtree("OnCharacterChange", m_character);
}

CharacterDefines::Type TeamSwapCharacterInformation::CharacterToShow() const {
    if (!m_usedInGame) return CharacterSelectedInfo::Type();
    return Team::RunningCharacter() ? Team::Instance()->CurrentCharacterType() : CharacterDefines::Type::None;
}

int32_t TeamSwapCharacterInformation::GetLevel() const {
    const PlayerState* profile = PlayerState::Instance();
    return profile ? profile->GetCharacterState(m_character) + 1 : 1;
}

// m_usedInGame describes the page and not the character, so it is kept.
void TeamSwapCharacterInformation::UpdateValues(const TeamSwapCharacterInformation& other) {
    const bool usedInGame = m_usedInGame;
    s_class.CopyFields(&other, this);
    m_usedInGame = usedInGame;
}

void TeamSwapCharacterInformation::UpdateCharacter(CharacterDefines::Type type) {
    if (const TeamSwapCharacterInformation* source = CharacterDefines::GetCharacterInfo(type))
        UpdateValues(*source);
}

void TeamSwapCharacterInformation::UpdateLocalisedStrings(CharacterDefines::Type type) {
    if (type == CharacterDefines::Type::None) return;
    m_name = CharacterDefines::GetLocalisedName(type);
    m_abilityDescription = CharacterDefines::GetLocalisedSignatureAbility(type, false, false);
    m_abilityShortDescription = CharacterDefines::GetLocalisedSignatureAbility(type, true, false);
    m_abilityLongDescription = CharacterDefines::GetLocalisedSignatureAbility(type, false, true);
    m_scoreBonusShortDescription = CharacterDefines::GetLocalisedScoreBonusDescription(type, true, false);
    m_scoreBonusLongDescription = CharacterDefines::GetLocalisedScoreBonusDescription(type, false, true);
    m_scoreMultiplierType = CharacterDefines::GetLocalisedScoreMultiplierType(type);
}

} // namespace Zephrun
