#pragma once

#include "core/flags/BitFlags32.h"
#include "shell/device/SupportedDevices.h"

namespace Zephrun {

// Sets the draw distances and the clear mode of the camera on its object, on some device tiers. A camera can
// have one for each group of tiers.
class CameraDrawDistanceConfiguration : public Component {
    REFLECTED
protected:
    void OnStart() override;

private:
    BitFlags32 m_supportedDevices = BitFlags32::AllSelectedNonFlags<SupportedDevices::Type>();
    std::vector<float> m_drawDistances = std::vector<float>(32, 1000); // per layer
    float m_farClipPlane = 200;
};

} // namespace Zephrun
