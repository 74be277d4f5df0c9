#pragma once

#include "core/Platform.h"
#include "platform/world/Camera.h"

#include <optional>

namespace Zephrun {

class CameraProxy;
class CameraTransition;

// Drives the run camera. Late in each frame it copies the pose of the primary proxy, blends it towards the
// secondary proxy and passes it through the current transition.
class CameraController : public Component {
    REFLECTED
public:
    // Runs before everything that follows the camera: the wobble, the sky and the shadows.
    static constexpr int LateOrder = -100;

    static CameraController* Instance() { return s_instance.Get(); }
    // Returns the controller's camera. In a scene without a controller, returns the camera tagged
    // "MainCamera", or null.
    static Camera* FindMainCamera();

    Camera* MainCamera() const { return m_mainCamera.Get(); }
    CameraProxy* MainProxy() const;

    // A disabled camera does not draw, but still follows its proxy. The setter also works without an
    // instance.
    bool CameraEnabled() const { return m_cameraEnabled; }
    static void SetCameraEnabled(bool enabled);

    // Also clears the secondary proxy. Without a transition the camera cuts to the proxy.
    void setProxy(CameraProxy* proxy, CameraTransition* transition);
    void setSecondaryProxy(CameraProxy* proxy, float initialWeight);
    void setSecondaryProxyWeight(float weight) { m_secondaryProxyWeight = weight; }
    float getSecondaryProxyWeight() const { return m_secondaryProxyWeight; }
    // Also true while no transition is set.
    bool isCameraTransitioning() const;

protected:
    void OnCreate() override;
    void OnLate() override;

private:
    void Event_ResetToOrigin(const glm::mat4& resetTransform);
    void CatchUpWithRunner();

    static inline Ref<CameraController> s_instance;

    Ref<Camera> m_mainCamera; // on this object or a descendant
    Ref<CameraProxy> m_proxy;
    Ref<CameraProxy> m_secondaryProxy;
    float m_secondaryProxyWeight = 0;
    Ref<CameraTransition> m_cameraTransition;
    bool m_cameraEnabled = false;
    std::optional<glm::vec3> m_runnerPosition; // when the camera was last placed
};

} // namespace Zephrun
