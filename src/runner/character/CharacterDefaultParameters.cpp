#include "runner/character/CharacterDefaultParameters.h"

namespace Zephrun {

DESCRIBE_RECORD(CharacterParameters, m_debugInvincible, m_variableGapProportionOfTotalJumpDistance,
                m_fallUnderTrack, m_dashingChargePerRing, m_dashDuration, m_dashingSpeedMultiplier,
                m_dashEndClearDistance, m_afterReviveClearDistance)
DESCRIBE_RECORD(GrapplexControllerParameters, m_grapplexHangingDistance, m_grapplexMaxAngle)
DESCRIBE(CharacterDefaultParameters, MonoSingleton<CharacterDefaultParameters>, m_characterParameters,
         m_grapplexControllerParameters)

} // namespace Zephrun
