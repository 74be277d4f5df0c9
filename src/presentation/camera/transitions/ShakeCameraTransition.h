#pragma once

#include "presentation/camera/transitions/SimpleCameraTransition.h"

namespace Zephrun {

// A simple transition that shakes the camera's position while it moves.
class ShakeCameraTransition : public SimpleCameraTransition {
    REFLECTED
public:
    struct CameraShakeTransitionData {
        REFLECTED_RECORD
        Curve m_shakeCurve;       // the strength over the position's progress
        glm::vec2 m_amplitude{0}; // along the world's x and y
        glm::vec2 m_frequency{0}; // cycles per second
    };

    LightweightTransform ProcessTransformTransition(const LightweightTransform& from,
                                                    const LightweightTransform& to) override;

private:
    CameraShakeTransitionData m_shakeData;
};

} // namespace Zephrun
