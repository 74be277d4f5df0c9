#include "content/abilities/upgrades/NamedAbility.h"

#include "core/log/PQOutput.h"
#include "shell/text/PQLanguageStrings.h"

namespace Zephrun {

DESCRIBE(NamedAbility, Component, m_affectsCharacterType, m_abilityNameStringID, m_abilityNameShortStringID,
         m_abilityName, m_abilityNameShort, m_abilityValuePrefix)

void NamedAbility::UpdateStrings(const PQLanguageStrings& languageStrings) {
    const auto update = [&](const std::string& id, std::string& text) {
        const LanguageStringIdentifier identifier = ParseStringID(id);
        if (identifier != LanguageStringIdentifier{})
            text = languageStrings.GetString(identifier).value_or("");
    };
    update(m_abilityNameStringID, m_abilityName);
    update(m_abilityNameShortStringID, m_abilityNameShort);
}

LanguageStringIdentifier NamedAbility::ParseStringID(const std::string& id) {
    if (const auto identifier = ParseEnum<LanguageStringIdentifier>(id)) return *identifier;
    PQOutput::LogError("Could not parse " + id + " as Enum: LanguageStringIdentifier");
    return {};
}

} // namespace Zephrun
