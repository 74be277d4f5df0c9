#pragma once

#include "presentation/camera/transitions/CameraTransition.h"

namespace Zephrun {

// A transition that swings the camera around the running character, for example from its front to its back.
class RotateAroundPlayerCameraTransition : public CameraTransition {
    REFLECTED
public:
    void Prepare(const Camera& camera, const CameraProxy& newProxy) override;
    LightweightTransform ProcessTransformTransition(const LightweightTransform& from,
                                                    const LightweightTransform& to) override;
    float ProcessFOVTransition(float from, float to) override;

private:
    LightweightTransform Swing(const LightweightTransform& to, const glm::vec3& center) const;

    // The curves map the progress, 0 to 1, to the part of the offset that is gone.
    Curve m_smoothingRotation;
    Curve m_smoothingDistance;
    Curve m_smoothingFOV;
    float m_duration = 0; // seconds

    float m_lerpProgress = 0;
    float m_fovOffset = 0;
    // Yaw and pitch in degrees: of the view direction, and of the direction from the character to the camera.
    glm::vec2 m_rotationOffset{0};
    glm::vec2 m_positionOffset{0};
    float m_initialPivotDistance = 0;
};

} // namespace Zephrun
