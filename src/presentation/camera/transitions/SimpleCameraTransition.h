#pragma once

#include "presentation/camera/transitions/CameraTransition.h"

namespace Zephrun {

// A transition with separate timing for position, rotation and field of view. The camera moves in a straight
// line relative to the proxy, or swings around a pivot.
class SimpleCameraTransition : public CameraTransition {
    REFLECTED
public:
    // The curves map the progress, 0 to 1, to the part of the offset that is gone. Times are in seconds.
    struct CameraTransitionData {
        REFLECTED_RECORD
        Curve m_movementSmoothing;
        float m_movementTime = 0;
        Curve m_rotationSmoothing;
        float m_rotationTime = 0;
        Curve m_fovSmoothing;
        float m_fovTime = 0;
        Ref<Object> m_rotationPivot; // optional
    };

    void Prepare(const Camera& camera, const CameraProxy& newProxy) override;
    LightweightTransform ProcessTransformTransition(const LightweightTransform& from,
                                                    const LightweightTransform& to) override;
    float ProcessFOVTransition(float from, float to) override;
    void ResetToOrigin(const glm::mat4& resetTransform) override;

protected:
    CameraTransitionData m_transitionData;
    float m_positionLerpProgress = 0;

private:
    glm::vec3 BlendPosition(const glm::vec3& target, float blend) const;

    glm::quat m_initialPivotRotation{1, 0, 0, 0};
    float m_initialPivotDistance = 0;
    glm::vec3 m_positionLerpOffset{0};
    glm::quat m_rotationalLerpOffset{1, 0, 0, 0};
    float m_rotationalLerpProgress = 0;
    float m_fovOffset = 0;
    float m_fovLerpProgress = 0;
};

} // namespace Zephrun
