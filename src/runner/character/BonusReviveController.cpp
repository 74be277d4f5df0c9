#include "runner/character/BonusReviveController.h"

#include "core/log/PQOutput.h"

namespace Zephrun {

DESCRIBE_RECORD(BonusReviveController::BonusReviveCharacterSetup, m_enabled, m_character, m_bonusRevives,
                m_abilityNameStringID, m_abilityName)
DESCRIBE(BonusReviveController, MonoSingleton<BonusReviveController>, m_characterSetups)

bool BonusReviveController::BonusReviveCharacterSetup::UseRevive() {
    if (!CanUseRevive()) return false;
    --m_currentRevives;
    return true;
}

BonusReviveController::BonusReviveCharacterSetup*
BonusReviveController::GetCharacterRevive(CharacterDefines::Type type) {
    const auto found = std::ranges::find(m_characterSetups, type, &BonusReviveCharacterSetup::m_character);
    return found == m_characterSetups.end() ? nullptr : &*found;
}

void BonusReviveController::Reset(CharacterDefines::Type type) {
    if (BonusReviveCharacterSetup* setup = GetCharacterRevive(type)) setup->Reset();
}

bool BonusReviveController::CanUseCharacterBonusRevive(CharacterDefines::Type type) {
    const BonusReviveCharacterSetup* setup = GetCharacterRevive(type);
    return setup && setup->CanUseRevive();
}

bool BonusReviveController::UseCharacterBonusRevive(CharacterDefines::Type type) {
    BonusReviveCharacterSetup* setup = GetCharacterRevive(type);
    return setup && setup->UseRevive();
}

std::optional<std::string> BonusReviveController::GetName(CharacterDefines::Type type) {
    const BonusReviveCharacterSetup* setup = GetCharacterRevive(type);
    return setup ? std::optional(setup->LocalisedName()) : std::nullopt;
}

void BonusReviveController::UpdateStrings(const PQLanguageStrings& languageStrings) {
    for (BonusReviveCharacterSetup& setup : m_characterSetups) {
        if (!setup.UpdateStrings(languageStrings)) {
            PQOutput::LogError("Could not parse " + setup.m_abilityNameStringID +
                               " as Enum: LanguageStringIdentifier");
        }
    }
}

} // namespace Zephrun
