#include "content/abilities/Magnetizer.h"

#include "content/rings/LightWeightRingStreak.h"
#include "core/events/PQEventDispatch.h"
#include "runner/character/Team.h"

DESCRIBE_ENUM(Zephrun::MagneticObject, Rings, All)

namespace Zephrun {

DESCRIBE(Magnetizer, MonoSingleton<Magnetizer>, m_magnetDistance, m_magnetTimeToReach,
         Event_OnMagnetActivated, Event_OnMagnetEnded, Event_StartRunning, Event_EndRunning, Event_OnRevive)

void Magnetizer::OnStart() {
    PQEventDispatch::RegisterInterest(EventNames::OnMagnetActivated, this);
    PQEventDispatch::RegisterInterest(EventNames::OnMagnetEnded, this);
    PQEventDispatch::RegisterInterest(EventNames::StartRunning, this);
    PQEventDispatch::RegisterInterest(EventNames::EndRunning, this);
    PQEventDispatch::RegisterInterest(EventNames::OnRevive, this);
}

void Magnetizer::Event_OnMagnetActivated(MagneticObject magneticObjects) {
    m_activeAsPowerup = true;
    m_magnetizerMagneticObjects = magneticObjects;
}

void Magnetizer::OnFrame() {
    const Character* character = Team::RunningCharacter();
    if (!character || !m_activeAsPowerup) return;
    LightWeightRingStreak::MagnetizeRingsAtDistanceFromCharacter(
        character->CurrentPosition(), m_magnetDistance, m_magnetTimeToReach, m_magnetizerMagneticObjects);
}

} // namespace Zephrun
