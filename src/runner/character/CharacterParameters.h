#pragma once

#include "core/Platform.h"
#include "ui/pages/PageIdentifiersFwd.h"

namespace Zephrun {

// A character's gameplay tuning. Durations are in seconds, before any extension by a sprite.
struct CharacterParameters {
    REFLECTED_RECORD
    bool m_debugInvincible = false; // no damage and no deaths in gaps
    OverlayPageIdentifier m_grapplexTutorialPage{};
    float m_variableGapProportionOfTotalJumpDistance = 0.75f;
    bool m_fallUnderTrack = false; // allows a change to a lane that passes overhead
    float m_dashingChargePerRing = 10;
    float m_dashDuration = 5;
    float m_dashingSpeedMultiplier = 1.3f;
    float m_dashEndClearDistance = 30;
    float m_afterReviveClearDistance = 30;
    float m_smashModeDuration = 10;
    float m_magnetModeDuration = 10;
    float m_shieldModeDuration = 10;
    float m_shieldBreakTime = 0.25f; // the most shield time that is left after a hit
    float m_scoreDoublerModeDuration = 10;
    std::vector<int32_t> m_reviveCosts{1, 2, 4};
    int32_t m_numAdRevives = 1;
    float m_cooldownTimeBetweenNearMisses = 0;
    bool m_rigidbodyInterpolation = true;
};

// Anywhere in a character's tree, replaces the default parameters for that character. It starts as a copy of
// them, so its data lists only the differences.
class CharacterParametersOverride : public Component {
    REFLECTED
public:
    CharacterParametersOverride();

    CharacterParameters m_characterParameters;
};

} // namespace Zephrun
