#pragma once

#include "core/Platform.h"
#include "platform/world/Camera.h"
#include "platform/world/SkyLook.h"

namespace Zephrun {

// A zone's sky, and the mountains that stand before it. It follows the camera and turns with the bend of the
// track, so that the horizon swings; its clouds drift.
class SkyboxController : public Component {
    REFLECTED
public:
    // After the camera has its place.
    static constexpr int LateOrder = 100;

    std::shared_ptr<SkyLook> m_lowSkyboxMaterial; // on weak devices alone, without the mountains

protected:
    void OnCreate() override;
    void OnLate() override;

private:
    void Event_ResetToOrigin(const glm::mat4& resetTransform);

    void Follow(const Object& camera, float runnersSpeed);
    void ShowSky();

    Ref<Object> m_verticalRotator;
    Ref<Object> m_model; // below the rotator
    float m_horizontalRotationSpeed = 0.1f;
    float m_verticalRotationStrength = 1;
    float m_heightBasedRotationStrength = 0.15f;

    Ref<Camera> m_camera;
    Material m_sky;
    float m_drift = 0;
};

} // namespace Zephrun
