#include "presentation/effects/ScreenAnchor.h"

#include "platform/world/Camera.h"

namespace Zephrun {

DESCRIBE(ScreenAnchor, Component)

void ScreenAnchor::OnLate() {
    constexpr float distance = 1; // beyond the near plane
    const Camera* camera = Camera::Main();
    if (!camera) return;
    Owner().SetPosition(camera->Owner().PointToWorld({0, 0, distance}));
    Owner().SetRotation(camera->Owner().Rotation());
    Owner().SetLocalScale(glm::vec3(distance * std::tan(glm::radians(camera->fieldOfView) / 2)));
}

} // namespace Zephrun
