/*
 * Hands the movement tuning to the reflection macros: first the record with its fields, then the
 * component that carries one such record to replace a character's defaults.
 */
#include "runner/motion/MainTrackMovementControllerParameters.h"

namespace Zephrun {

// Each argument has to match a member's spelling in the struct, m_laneChangeAcceptableHightLimit
// included, so renaming a member means changing it here too. The struct's fields are all listed,
// in the order of their declaration.
DESCRIBE_RECORD(MainTrackMovementControllerParameters, m_laneChangeRatio, m_fallingAcceleration,
                m_jumpingHeight, m_slamSpeed, m_rollingSpeedMultiplier, m_rollUnderAssistTime,
                m_rollEnemyInvulnerabilityGraceTime, m_dashpaddingSpeedMultiplier, m_postEventAcceleration,
                m_laneChangeAcceptableHightLimit, m_jumpHeight, m_deathReboundZVelocity,
                m_deathReboundVelocityY, m_deathTripZVelocitySpeedMultiplier, m_deathTripVelocityY,
                m_deathFallTime, m_replaceTripWithSofthit, m_laneChangeRatioRails,
                m_groundIntersectionTolerance, m_railsLaneChangeJumpHeight, m_railsSpeedMultiplier,
                m_jumpToRailsArcHeightAboveRails, m_jumpToRailsGravityMultiplier, m_springJumpArcHeight,
                m_springJumpGravityMultiplier, m_dashFixedJumpGravityMultiplier, m_minTimeBetweenRollStreaks,
                m_numRollsPerRollStreak, m_introSpeedMultiplier, m_deathLyingOnTrackDelay,
                m_animatedReviveHorizontalMovement, m_speedMultiplierOnRevive)
DESCRIBE(MainTrackMovementControllerParametersOverride, Component, m_mainTrackMovementParameters)

} // namespace Zephrun
