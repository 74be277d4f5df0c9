#pragma once

#include "presentation/camera/movers/CameraMover.h"

namespace Zephrun {

// Follows the running character with a smoothed position and an unsmoothed view direction. It does not handle
// "ResetToOrigin", so its object must be below the team's follow target.
class CameraGrapplex : public CameraMover {
    REFLECTED
public:
    CameraGrapplex() { m_latitudinalRotationAngle = 180; }

protected:
    void OnFrame() override;

private:
    bool m_rotateWithCharacter = false;
    glm::vec3 m_movementSmoothing{0}; // smooth times along the character's axes
    glm::vec3 m_positionSmoothingVec{0};
};

} // namespace Zephrun
