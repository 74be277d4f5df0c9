/*
 * Places its object in front of the main camera in each late frame and scales it to the view.
 */
#include "presentation/effects/ScreenAnchor.h"

#include "platform/world/Camera.h"
#include "presentation/camera/CameraController.h"

namespace Zephrun {

DESCRIBE(ScreenAnchor, Component)

void ScreenAnchor::OnLate() {
    constexpr float distance = 1; // beyond the near plane
    const Camera* camera = CameraController::FindMainCamera();
    if (!camera) return;
    Owner().SetPosition(camera->Owner().PointToWorld({0, 0, distance}));
    Owner().SetRotation(camera->Owner().Rotation());
    // Half the view's height at this distance: 1 for 90 degrees, about 0.577 for 60.
    Owner().SetLocalScale(glm::vec3(distance * std::tan(glm::radians(camera->fieldOfView) / 2)));
}

} // namespace Zephrun
