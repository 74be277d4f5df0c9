#include "content/abilities/AbilitySetup.h"

#include "shell/text/PQLanguage.h"
#include "shell/text/PQLanguageStrings.h"

namespace Zephrun {

DESCRIBE_RECORD(AbilitySetup, m_enabled, m_character, m_abilityNameStringID, m_abilityName)

bool AbilitySetup::UpdateStrings(const PQLanguageStrings& languageStrings) {
    const auto identifier = ParseEnum<LanguageStringIdentifier>(m_abilityNameStringID);
    if (identifier) m_abilityName = languageStrings.GetString(*identifier).value_or("");
    return identifier.has_value();
}

std::string AbilitySetup::LocalisedName() const { return PQLanguage::GetTextByName(m_abilityNameStringID); }

} // namespace Zephrun
