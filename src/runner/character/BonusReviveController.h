#pragma once

#include "content/abilities/AbilitySetup.h"
#include "core/systems/MonoSingleton.h"

namespace Zephrun {

// Counts the free revives that some characters have in each run as their signature ability.
class BonusReviveController : public MonoSingleton<BonusReviveController> {
    REFLECTED
public:
    struct BonusReviveCharacterSetup : AbilitySetup {
        REFLECTED_RECORD
        void Reset() { m_currentRevives = m_bonusRevives; }
        bool CanUseRevive() const { return m_enabled && m_currentRevives > 0; }
        bool UseRevive();

        int32_t m_bonusRevives = 0; // per run
        int32_t m_currentRevives = 0;
    };

    // Returns the character's first setup, or null.
    BonusReviveCharacterSetup* GetCharacterRevive(CharacterDefines::Type type);
    // Refills the character's revives for a new run.
    void Reset(CharacterDefines::Type type);
    bool CanUseCharacterBonusRevive(CharacterDefines::Type type);
    // Returns false if the character has no revive left.
    bool UseCharacterBonusRevive(CharacterDefines::Type type);

    // The localised name of the ability, if the character has it.
    std::optional<std::string> GetName(CharacterDefines::Type type);
    void UpdateStrings(const PQLanguageStrings& languageStrings);

    std::vector<BonusReviveCharacterSetup> m_characterSetups;
};

} // namespace Zephrun
