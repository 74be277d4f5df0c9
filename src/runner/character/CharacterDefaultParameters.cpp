/*
 * Registers the tunable character parameters by field, and starts each override as a copy of the
 * shared defaults, so that an override only has to state what differs.
 */
#include "runner/character/CharacterDefaultParameters.h"

namespace Zephrun {

DESCRIBE_RECORD(CharacterParameters, m_debugInvincible, m_grapplexTutorialPage,
                m_variableGapProportionOfTotalJumpDistance, m_fallUnderTrack, m_dashingChargePerRing,
                m_dashDuration, m_dashingSpeedMultiplier, m_dashEndClearDistance, m_afterReviveClearDistance,
                m_smashModeDuration, m_magnetModeDuration, m_shieldModeDuration, m_shieldBreakTime,
                m_scoreDoublerModeDuration, m_reviveCosts, m_numAdRevives, m_cooldownTimeBetweenNearMisses,
                m_rigidbodyInterpolation)
DESCRIBE(CharacterParametersOverride, Component, m_characterParameters)
DESCRIBE(CharacterDefaultParameters, MonoSingleton<CharacterDefaultParameters>, m_characterParameters,
         m_mainTrackMovementControllerParameters, m_animationControllerParameters,
         m_characterSwapControllerParameters, m_grapplexControllerParameters, m_invincibilityParameters,
         m_characterCollidables)

CharacterParametersOverride::CharacterParametersOverride() {
    const auto* defaults = CharacterDefaultParameters::Instance();
    // Without the defaults object, the override keeps the initial values of its own fields.
    if (!defaults) return;
    // A copy by value: later changes to the defaults don't reach an override that already exists.
    m_characterParameters = defaults->m_characterParameters;
    m_characterParameters.m_debugInvincible = false; // or the copy would outlast the debug menu's switch
}

} // namespace Zephrun
