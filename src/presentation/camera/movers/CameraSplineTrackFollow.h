#pragma once

#include "platform/maths/Curve.h"
#include "presentation/camera/movers/CameraMover.h"

namespace Zephrun {

class Character;

// Follows the running character along the track. It leans towards the middle lane, and it is locked to the
// height of the ground while the character stays near it, so that ordinary jumps do not lift the camera.
class CameraSplineTrackFollow : public CameraMover {
    REFLECTED
protected:
    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    void Event_StartRunning() { m_isStartingRun = true; }
    void Event_ResetToOrigin(const glm::mat4& resetTransform);
    void Event_TeamSwapCharacterSelected();

    void SnapToRestingPose(const Character& character);
    void UpdateMiddleLaneWeight(const Character& character);
    void CalculateTrackerLockAndOffset(const Character& character);
    glm::vec3 CalculateFollowPosition(const Character& character) const;
    glm::vec3 CalculateCameraOffsetFromFollowPosition(const Character& character) const;
    glm::vec3 CalulateCameraLookAtOffsetFromFollowPosition(const Character& character) const;
    glm::vec3 CalculateMovementSmoothingVector(const Character& character, const glm::vec3& goal) const;
    float GetVirualPositionYValueForRotation(const Character& character, float goalY, float smoothedY);

    // All smoothing values are smooth times in seconds.
    float m_laneChangeSmoothing = 0.2f;
    float m_yAxisFallingSmoothing = 0;
    Curve m_yAxisAscendingSmoothing; // over the ground's change of height in the last frame
    glm::vec3 m_rotationSmoothing{0};
    float m_middleLaneWeight = 0; // 0 stays behind the character, 1 above the middle lane
    bool m_followJumping = false; // ignores the ground lock
    // The lock closes when the character is this near to its point on the track. It opens when the
    // character's height above that point, or the ground's change of height in one frame, exceeds its
    // threshold.
    float m_groundLockThreshold = 1;
    float m_groundUnlockCharacterThreshold = 1;
    float m_groundUnlockTrackerThreshold = 1;
    float m_lockTransitionOffsetOnGroundSmoothing = 0.25f;
    float m_lockTransitionOffsetInAirSmoothing = 2.5f;
    float m_yAxisSpringJumpSmoothing = 0; // on the way to the high rails

    glm::vec3 m_positionSmoothingVec{0};
    glm::vec3 m_rotationSmoothingVec{0};
    float m_middleLaneWeightToUse = 0;
    float m_middleLaneWeightSmoothVelocity = 0;
    glm::vec3 m_lastTrackerPosition{0};
    glm::vec3 m_lastCharacterPosition{0};
    bool m_lockedToTracker = true;
    float m_lockTransitionOffsetY = 0; // hides the jump in height when the lock opens or closes
    float m_lockTransitionOffsetYVelocity = 0;
    float m_unlockDistanceFromTracker = 0;
    bool m_usingLocalPosition = true;
    float m_yOffset = 0;
    float m_yOffsetVelocity = 0;
    bool m_isStartingRun = false;
};

} // namespace Zephrun
