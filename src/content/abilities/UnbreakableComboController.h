#pragma once

#include "content/abilities/AbilitySetup.h"
#include "core/systems/MonoSingleton.h"

namespace Zephrun {

// Knows the characters whose combo survives a hit.
class UnbreakableComboController : public MonoSingleton<UnbreakableComboController> {
    REFLECTED
public:
    // False in a scene without the controller.
    static bool CharacterHasUnbreakableCombo(CharacterDefines::Type character) {
        return Instance() && AbilitySetup::FindEnabled(Instance()->m_characterSetups, character);
    }
    std::optional<std::string> GetName(CharacterDefines::Type character) const {
        return AbilitySetup::FindName(m_characterSetups, character);
    }
    void UpdateStrings(const PQLanguageStrings& languageStrings);

    std::vector<AbilitySetup> m_characterSetups;
};

} // namespace Zephrun
