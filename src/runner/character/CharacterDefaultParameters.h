#pragma once

#include "core/systems/MonoSingleton.h"

namespace Zephrun {

// A character's gameplay tuning.
// PENDING: Character, NearMissController. The mode durations, revive costs and cooldown are missing.
struct CharacterParameters {
    REFLECTED_RECORD
    bool m_debugInvincible = false;
    float m_variableGapProportionOfTotalJumpDistance = 0.75f;
    bool m_fallUnderTrack = false; // allows a change to a lane that passes overhead
    float m_dashingChargePerRing = 10;
    float m_dashDuration = 5;
    float m_dashingSpeedMultiplier = 1.3f;
    float m_dashEndClearDistance = 30;
    float m_afterReviveClearDistance = 30;
};

// The tuning of the ride below the grapplex beam.
// PENDING: GrapplexController. Only the two values that the track needs are declared.
struct GrapplexControllerParameters {
    REFLECTED_RECORD
    float m_grapplexHangingDistance = 3;
    float m_grapplexMaxAngle = 60;
};

// The default parameters, for characters that have none of their own.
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
