#pragma once

#include "core/Platform.h"
#include "platform/drawing/pictures/Picture.h"
#include "shell/text/LanguageStringIdentifier.h"

namespace Zephrun {

// What pages show of a character. Its colours, its other pictures and its level will join these.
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
