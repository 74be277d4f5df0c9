#pragma once

#include "core/Platform.h"
#include "platform/drawing/pictures/Picture.h"
#include "shell/text/LanguageStringIdentifierFwd.h"

namespace Zephrun {

// The texts and pictures that pages show for a character.
// PENDING: TeamSwapCharacterInformation. The colours, other pictures, type and unlock level are missing.
// PENDING: ProgressLadderMasterColours. The character's colours on the XP ladder are missing.
class TeamSwapCharacterInformation : public Component {
    REFLECTED
public:
    std::shared_ptr<Picture> m_characterButtonImage;
    LanguageStringIdentifier m_name{};
    LanguageStringIdentifier m_abilityDescription{};
    LanguageStringIdentifier m_abilityShortDescription{};
    LanguageStringIdentifier m_abilityLongDescription{};
    LanguageStringIdentifier m_abilityUpgradeDescription{};
    LanguageStringIdentifier m_scoreBonusDescription{};
    LanguageStringIdentifier m_scoreBonusShortDescription{};
    LanguageStringIdentifier m_scoreBonusLongDescription{};
    LanguageStringIdentifier m_scoreMultiplierType{};
};

} // namespace Zephrun
