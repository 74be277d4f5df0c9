#include "content/abilities/Magnetizer.h"

#include "content/rings/LightWeightRingStreak.h"
#include "content/scoring/Dashing.h"
#include "core/events/PQEventDispatch.h"
#include "runner/character/Team.h"

DESCRIBE_ENUM(Zephrun::MagneticObject, Rings, All)

namespace Zephrun {

DESCRIBE_RECORD(Magnetizer::MagnetizerCharacterSetup, m_enabled, m_character, m_magneticObjects,
                m_atractionTimeToReachCharacter, m_atractionDistance, m_abilityNameStringID, m_abilityName)
DESCRIBE(Magnetizer, MonoSingleton<Magnetizer>, m_magnetDistance, m_magnetTimeToReach, m_characterSetups,
         Event_OnMagnetActivated, Event_OnMagnetEnded, Event_OnDashActivated, Event_OnDashEnded,
         Event_EnterTunnel, Event_ExitTunnel, Event_StartRunning, Event_EndRunning, Event_OnRevive)

void Magnetizer::OnStart() {
    PQEventDispatch::RegisterInterest(EventNames::OnMagnetActivated, this);
    PQEventDispatch::RegisterInterest(EventNames::OnMagnetEnded, this);
    PQEventDispatch::RegisterInterest(EventNames::OnDashActivated, this);
    PQEventDispatch::RegisterInterest(EventNames::OnDashEnded, this);
    PQEventDispatch::RegisterInterest(EventNames::EnterTunnel, this);
    PQEventDispatch::RegisterInterest(EventNames::ExitTunnel, this);
    PQEventDispatch::RegisterInterest(EventNames::StartRunning, this);
    PQEventDispatch::RegisterInterest(EventNames::EndRunning, this);
    PQEventDispatch::RegisterInterest(EventNames::OnRevive, this);
}

Magnetizer::MagnetizerCharacterSetup* Magnetizer::CurrentSetup() {
    if (Team::IsNull()) return nullptr;
    const auto found = std::ranges::find(m_characterSetups, Team::Instance()->CurrentCharacterType(),
                                         &AbilitySetup::m_character);
    return found == m_characterSetups.end() ? nullptr : &*found;
}

float Magnetizer::GetAttractionTime(CharacterDefines::Type) {
    const MagnetizerCharacterSetup* setup = CurrentSetup();
    return setup ? setup->m_atractionTimeToReachCharacter : 1;
}

void Magnetizer::UpdateStrings(const PQLanguageStrings& languageStrings) {
    for (AbilitySetup& setup : m_characterSetups) setup.UpdateStrings(languageStrings);
}

// --- Switching on and off ---

void Magnetizer::Event_OnMagnetActivated(MagneticObject magneticObjects) {
    m_activeAsPowerup = true;
    m_magnetizerMagneticObjects = magneticObjects;
}

void Magnetizer::Event_OnDashActivated() {
    if (MagnetizerCharacterSetup* setup = CurrentSetup()) setup->SetActive(setup->m_enabled);
}

void Magnetizer::Event_OnDashEnded() {
    for (MagnetizerCharacterSetup& setup : m_characterSetups) setup.SetActive(false);
}

void Magnetizer::Event_EnterTunnel() {
    if (Dashing::IsDashing()) Event_OnDashEnded();
}

void Magnetizer::Event_ExitTunnel() {
    if (Dashing::IsDashing()) Event_OnDashActivated();
}

void Magnetizer::TurnOff() {
    Event_OnDashEnded();
    m_activeAsPowerup = false;
}

// --- Attracting ---

void Magnetizer::OnFrame() {
    const Character* character = Team::RunningCharacter();
    if (!character) return;
    const glm::vec3 position = character->CurrentPosition();
    if (m_activeAsPowerup) {
        LightWeightRingStreak::MagnetizeRingsAtDistanceFromCharacter(
            position, m_magnetDistance, m_magnetTimeToReach, m_magnetizerMagneticObjects);
    }
    if (const MagnetizerCharacterSetup* setup = CurrentSetup(); setup && setup->Active()) {
        LightWeightRingStreak::MagnetizeRingsAtDistanceFromCharacter(position, setup->m_atractionDistance,
                                                                     setup->m_atractionTimeToReachCharacter,
                                                                     setup->m_magneticObjects);
    }
}

} // namespace Zephrun
