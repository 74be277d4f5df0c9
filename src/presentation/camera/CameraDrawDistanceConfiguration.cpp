#include "presentation/camera/CameraDrawDistanceConfiguration.h"

#include "core/log/PQOutput.h"
#include "platform/world/Camera.h"
#include "shell/device/SupportedFeatures.h"

namespace Zephrun {

DESCRIBE(CameraDrawDistanceConfiguration, Component, m_supportedDevices, m_drawDistances, m_farClipPlane)

void CameraDrawDistanceConfiguration::OnStart() {
    const SupportedDevices::Type tier = SupportedDevices::getCurrentDeviceType();
    if (!m_supportedDevices.IsIndexSet(static_cast<int32_t>(tier))) return;
    Camera* camera = Get<Camera>();
    if (!camera) return PQOutput::LogError("\"" + Name() + "\" has draw distances, but no camera.");

    camera->cullDistances = m_drawDistances;
    camera->far = m_farClipPlane;
    const bool hasSkyModel =
        SupportedFeatures::IsFeatureSupported(SupportedFeatures::FeatureType::SkyboxEnabled);
    const bool isTooSlowForSky =
        tier == SupportedDevices::Type::iPhone4 || tier == SupportedDevices::Type::AndroidUltraLo;
    camera->clear = hasSkyModel || isTooSlowForSky ? Camera::Clear::Color : Camera::Clear::Sky;
}

} // namespace Zephrun
