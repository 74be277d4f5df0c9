/*
 * Describes the concrete behaviours to reflection and defines the methods that need other systems:
 * free revives are refilled through the StartRunning event, and a rescue depends on how the
 * running character died. The rest of the logic is inline in the header.
 */
#include "content/sprites/SpriteBehaviours.h"

#include "core/events/PQEventDispatch.h"
#include "runner/character/Team.h"

namespace Zephrun {

DESCRIBE(RingMultiplierBehaviour, FloatSpriteBehaviour)
DESCRIBE(GlobalMultiplierBehaviour, FloatSpriteBehaviour)
DESCRIBE(ComboWindowBehaviour, FloatSpriteBehaviour)
DESCRIBE(DashBarFillBehaviour, FloatSpriteBehaviour)
DESCRIBE(DashDurationBehaviour, FloatSpriteBehaviour)
DESCRIBE(RingMagnetChanceBehaviour, FloatSpriteBehaviour)
DESCRIBE(ShieldChanceBehaviour, FloatSpriteBehaviour)
DESCRIBE(GrapplexChanceBehaviour, IntSpriteBehaviour)
DESCRIBE(TwoTimesMultiplierChanceBehaviour, FloatSpriteBehaviour)
DESCRIBE(RingMagnetDurationBehaviour, FloatSpriteBehaviour)
DESCRIBE(ShieldDurationBehaviour, FloatSpriteBehaviour)
DESCRIBE(TwoTimesMultiplierDurationBehaviour, FloatSpriteBehaviour)
DESCRIBE(GrapplexDurationBehaviour, IntSpriteBehaviour)
DESCRIBE(BankDroppedRingsBehaviour, FloatSpriteBehaviour)
DESCRIBE(BossDamageMultiplier, FloatSpriteBehaviour)
DESCRIBE(FreeReviveBehaviour, SpriteBehaviour, m_numRevives, Event_StartRunning)
DESCRIBE(RescueFromFallsBehaviour, SpriteBehaviour, m_numRescues)
DESCRIBE(HeadStartBehaviour, SpriteBehaviour)
DESCRIBE(IncreasePowerupChancesMax, SpriteBehaviour)
DESCRIBE(BonusRingsBehaviour, SpriteBehaviour)
DESCRIBE(ComboMultiplierBehaviour, SpriteBehaviour)
DESCRIBE(EnemiesToRingsBehaviour, SpriteBehaviour)
DESCRIBE(FinalDashBehaviour, SpriteBehaviour)
DESCRIBE(OrbMagnetChanceBehaviour, SpriteBehaviour)
DESCRIBE(OrbMagnetDurationBehaviour, SpriteBehaviour)
DESCRIBE(OrbScoreMultiplierBehaviour, SpriteBehaviour)
DESCRIBE(SmashChanceBehaviour, SpriteBehaviour)
DESCRIBE(SmashDurationBehaviour, SpriteBehaviour)

void FreeReviveBehaviour::OnCreate() { PQEventDispatch::RegisterInterest(EventNames::StartRunning, this); }

// Leaves the count alone, so the caller has to follow a rescue with UseRescue, which does not
// check the count itself. With m_numRescues at 1, one UseRescue brings it to 0 and this returns
// false from then on.
bool RescueFromFallsBehaviour::CanRescue() const {
    const Character* runner = Team::RunningCharacter();
    // The runner is tested before its movement controller is reached, because there may be no
    // running character.
    return m_numRescues > 0 && runner &&
           runner->MainTrackMovementController().CauseOfDeathValue() ==
               MainTrackMovementController::CauseOfDeath::DeathFall;
}

} // namespace Zephrun
