#pragma once

#include "core/motion/SpeedDescriptor.h"

namespace Zephrun {

// The tuning of a character's movement. Times are in seconds, and a curve runs over time unless noted.
struct MainTrackMovementControllerParameters {
    REFLECTED_RECORD
    // From 0 to 1. It must be symmetric about its midpoint, because turning back mirrors the time.
    Curve m_laneChangeRatio;
    float m_fallingAcceleration = 50;
    // The fraction of m_jumpHeight; its length is the jump's duration. If it does not lift the body by
    // more than 0.01 in the first physics step, the jump lands at once.
    Curve m_jumpingHeight;
    Curve m_slamSpeed;
    Curve m_rollingSpeedMultiplier;  // its length is the roll's duration
    float m_rollUnderAssistTime = 1; // a roll goes on for an obstacle that is this far ahead
    float m_rollEnemyInvulnerabilityGraceTime = 1;
    Curve m_dashpaddingSpeedMultiplier;
    Curve m_postEventAcceleration; // from 0 (the intro's speed) to 1 (full speed)
    float m_laneChangeAcceptableHightLimit = 0.2f;
    float m_jumpHeight = 2;
    float m_deathReboundZVelocity = 0; // negative throws the body back
    // Both vertical speeds must end below 0, or the body never lands.
    Curve m_deathReboundVelocityY;
    float m_deathTripZVelocitySpeedMultiplier = 0.5f;
    Curve m_deathTripVelocityY;
    float m_deathFallTime = 2;
    bool m_replaceTripWithSofthit = true; // clipping an obstacle in the air is a soft hit, not a death
    Curve m_laneChangeRatioRails;
    float m_groundIntersectionTolerance = 1; // a body this far below the track still counts as on it
    Curve m_railsLaneChangeJumpHeight;       // over the lane change's progress
    float m_railsSpeedMultiplier = 1;
    float m_jumpToRailsArcHeightAboveRails = 4;
    float m_jumpToRailsGravityMultiplier = 10;
    float m_springJumpArcHeight = 15;
    float m_springJumpGravityMultiplier = 5;
    float m_dashFixedJumpGravityMultiplier = 5;
    float m_minTimeBetweenRollStreaks = 1;
    int32_t m_numRollsPerRollStreak = 3;
    float m_introSpeedMultiplier = 0.5f;
    float m_deathLyingOnTrackDelay = 1;
    Curve m_animatedReviveHorizontalMovement; // from 0 to 1, over the revive's progress
    // The minimum must be above 0, or a runner that is revived at a gap falls again.
    SpeedDescriptor::SpeedHolder m_speedMultiplierOnRevive;
};

// Replaces the default movement parameters of the character in whose tree it is.
class MainTrackMovementControllerParametersOverride : public Component {
    REFLECTED
public:
    MainTrackMovementControllerParameters m_mainTrackMovementParameters;
};

} // namespace Zephrun
