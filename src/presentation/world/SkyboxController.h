#pragma once

#include "core/Platform.h"
#include "platform/world/Camera.h"
#include "platform/world/SkySettings.h"

namespace Zephrun {

class GlobalBendShader;

// Draws a zone's sky with its drifting clouds and the mountains in front of it. The sky follows the camera
// and rotates with the bend of the track, so that the horizon swings.
class SkyboxController : public Component {
    REFLECTED
public:
    // Runs after the camera has been positioned.
    static constexpr int LateOrder = 100;

    std::shared_ptr<SkySettings> m_lowSkyboxMaterial; // low-end devices draw it without the mountains

protected:
    void OnCreate() override;
    void OnLate() override;
    void OnDestroy() override;

private:
    void Event_ResetToOrigin(const glm::mat4& resetTransform);

    void Follow(const Object& camera, const GlobalBendShader& bend, float runnerSpeed);
    void ShowSky();

    Ref<Object> m_verticalRotator;
    Ref<Object> m_model; // a child of the rotator
    float m_horizontalRotationSpeed = 0.1f;
    float m_verticalRotationStrength = 1;
    float m_heightBasedRotationStrength = 0.15f;

    Ref<Camera> m_camera;
    std::optional<Material> m_sky; // made for the first run, because the clouds take 4 MB
    float m_drift = 0;
};

} // namespace Zephrun
