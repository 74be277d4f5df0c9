#pragma once

#include "shell/CharacterDefines.h"
#include "shell/text/LanguageStringIdentifierFwd.h"

namespace Zephrun {

// Reveals a character that has joined the team or has been upgraded.
// PENDING: DialogConfirmedPurchase. Placeholder: only its settings exist.
class DialogConfirmedPurchase {
public:
    struct DisplayProperties {
        DisplayProperties();

        LanguageStringIdentifier m_characterSpriteLabelID;
        LanguageStringIdentifier m_subTitleID;
        LanguageStringIdentifier m_Ability1NameID;
        LanguageStringIdentifier m_Ability1DescID;
        LanguageStringIdentifier m_Ability2NameID;
        LanguageStringIdentifier m_Ability2DescID;
        float m_upgradeNumber = -1; // the new score multiplier; negative for a character that has just joined
        bool m_evolve = false;
        CharacterDefines::Type m_character = CharacterDefines::Type::None;
    };
};

} // namespace Zephrun
