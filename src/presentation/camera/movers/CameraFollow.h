#pragma once

#include "presentation/camera/movers/CameraMover.h"

namespace Zephrun {

// Follows the full pose of an object or of the running character, or the beam while the character rides the
// tether. It does not handle "ResetToOrigin", so its object must be below the team's follow target.
class CameraFollow : public CameraMover {
    REFLECTED
protected:
    void OnFrame() override;

private:
    Ref<Object> m_followTarget;       // null follows the running character
    glm::vec3 m_movementSmoothing{0}; // smooth times along the proxy's own axes
    glm::vec3 m_rotationSmoothing{0};
    bool m_followGrapplex = true;
    glm::vec3 m_grapplexOffset{0, -3, 0};
    glm::vec3 m_grapplexLookAhead{0, 0, 4};
    glm::vec3 m_grapplexMovementSmoothing{0}; // smooth times along the tether track's axes

    glm::vec3 m_positionSmoothingVec{0};
    glm::vec3 m_rotationSmoothingVec{0};
    glm::vec3 m_globalSmoothingVec{0};
};

} // namespace Zephrun
