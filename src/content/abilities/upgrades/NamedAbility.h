#pragma once

#include "core/Platform.h"
#include "shell/CharacterDefines.h"
#include "shell/text/LanguageStringIdentifierFwd.h"

namespace Zephrun {

class PQLanguageStrings;

// The owner and the display texts that score multipliers and bonus abilities have in common. Both kinds are
// placed below CharacterAbilityLevels.
class NamedAbility : public Component {
    REFLECTED
public:
    CharacterDefines::Type AffectsCharacterType() const { return m_affectsCharacterType; }
    const std::string& AbilityName() const { return m_abilityName; }
    const std::string& AbilityNameShort() const { return m_abilityNameShort; }
    const std::string& AbilityNameStringID() const { return m_abilityNameStringID; }
    const std::string& AbilityNameShortStringID() const { return m_abilityNameShortStringID; }
    const std::string& AbilityValuePrefix() const { return m_abilityValuePrefix; }

    // An id that is not an identifier is logged, and its old text stays.
    void UpdateStrings(const PQLanguageStrings& languageStrings);
    // Logs an error and returns None if the id is not an identifier.
    static LanguageStringIdentifier ParseStringID(const std::string& id);

    CharacterDefines::Type m_affectsCharacterType = CharacterDefines::Type::None;
    // The ids are names of LanguageStringIdentifier members.
    std::string m_abilityNameStringID;
    std::string m_abilityNameShortStringID;
    std::string m_abilityName;
    std::string m_abilityNameShort;
    std::string m_abilityValuePrefix;
};

} // namespace Zephrun
