#pragma once

#include "core/Platform.h"
#include "platform/drawing/Color.h"
#include "platform/drawing/pictures/Picture.h"
#include "platform/interface/InterfaceMaterial.h"
#include "profile/ladder/ProgressLadderMasterColours.h"
#include "shell/CharacterDefines.h"
#include "shell/text/LanguageStringIdentifierFwd.h"

namespace Zephrun {

// The texts, colours and pictures that pages show for a character. On a page, it fills itself with the data
// of the current character when it is enabled, and then sends "OnCharacterChange" to its subtree.
class TeamSwapCharacterInformation : public Component {
    REFLECTED
public:
    CharacterDefines::Type Character() const { return m_character; }
    LanguageStringIdentifier Name() const { return m_name; }
    LanguageStringIdentifier AbilityDescription() const { return m_abilityDescription; }
    LanguageStringIdentifier AbilityShortDescription() const { return m_abilityShortDescription; }
    LanguageStringIdentifier AbilityLongDescription() const { return m_abilityLongDescription; }
    LanguageStringIdentifier UpgradeAbilityDescription() const { return m_abilityUpgradeDescription; }
    LanguageStringIdentifier ScoreBonusDescription() const { return m_scoreBonusDescription; }
    LanguageStringIdentifier ScoreBonusShortDescription() const { return m_scoreBonusShortDescription; }
    LanguageStringIdentifier ScoreBonusLongDescription() const { return m_scoreBonusLongDescription; }
    LanguageStringIdentifier scoreMultiplierType() const { return m_scoreMultiplierType; }
    std::shared_ptr<Picture> JunctionImage() const { return m_junctionImage; }
    std::shared_ptr<Picture> BackgroundImage() const { return m_backgroundImage; }
    Color GradientStart() const { return m_gradientStart; }
    Color GradientEnd() const { return m_gradientEnd; }
    Color AccentColour() const { return m_characterAccentColor; }
    // The character's upgrade level, counted from 1.
    int32_t GetLevel() const;

    void UpdateValues(const TeamSwapCharacterInformation& other);
    // Does nothing if there is no information for the type.
    void UpdateCharacter(CharacterDefines::Type type);
    void UpdateLocalisedStrings(CharacterDefines::Type type);

    Color m_gradientStart;
    Color m_gradientEnd;
    Color m_characterAccentColor;
    Color m_panelBaseColour;
    std::shared_ptr<Picture> m_junctionImage;
    std::shared_ptr<Picture> m_backgroundImage;
    std::shared_ptr<Picture> m_characterImage;
    std::shared_ptr<Picture> m_characterButtonImage;
    int32_t m_unlocksAtLevel = 0; // of the XP ladder
    CharacterDefines::Type m_character = CharacterDefines::Type::None;
    LanguageStringIdentifier m_name{};
    LanguageStringIdentifier m_abilityDescription{};
    LanguageStringIdentifier m_abilityShortDescription{};
    LanguageStringIdentifier m_abilityLongDescription{};
    LanguageStringIdentifier m_abilityUpgradeDescription{};
    LanguageStringIdentifier m_scoreBonusDescription{};
    LanguageStringIdentifier m_scoreBonusShortDescription{};
    LanguageStringIdentifier m_scoreBonusLongDescription{};
    LanguageStringIdentifier m_scoreMultiplierType{};
    // For the level of the XP ladder at which the character becomes available.
    std::vector<ProgressLadderPanelColoursListElement> m_progressLaddderPanelColours;
    std::vector<ProgressLadderRewardColoursListElement> m_progressLaddderRewardColours;
    bool m_usedInGame = true; // follows the running character, and not the team builder's selection

protected:
    void OnEnable() override;

private:
    CharacterDefines::Type CharacterToShow() const;
};

} // namespace Zephrun
