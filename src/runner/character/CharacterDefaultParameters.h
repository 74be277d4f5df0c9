#pragma once

#include "core/systems/MonoSingleton.h"

namespace Zephrun {

// How a character plays.
// PENDING: Character, NearMissController. The mode durations, revive costs and cooldown are missing.
struct CharacterParameters {
    REFLECTED_RECORD
    bool m_debugInvincible = false;
    float m_variableGapProportionOfTotalJumpDistance = 0.75f;
    bool m_fallUnderTrack = false; // also onto lanes that lie above it
    float m_dashingChargePerRing = 10;
    float m_dashDuration = 5;
    float m_dashingSpeedMultiplier = 1.3f;
    float m_dashEndClearDistance = 30;
    float m_afterReviveClearDistance = 30;
};

// How it rides below the grapplex beam.
// PENDING: GrapplexController. Only the two values that the track needs are declared.
struct GrapplexControllerParameters {
    REFLECTED_RECORD
    float m_grapplexHangingDistance = 3;
    float m_grapplexMaxAngle = 60;
};

// What holds for characters that bring nothing of their own.
// PENDING: MainTrackMovementController, AnimationController. Their default parameters are missing.
// PENDING: CharacterSwapController, Invincibility. Their default parameters are missing.
// PENDING: TrackCollisionController. The default colliders are missing.
class CharacterDefaultParameters : public MonoSingleton<CharacterDefaultParameters> {
    REFLECTED
public:
    CharacterParameters m_characterParameters;
    GrapplexControllerParameters m_grapplexControllerParameters;
};

} // namespace Zephrun
