#pragma once

#include "core/Platform.h"
#include "platform/drawing/Material.h"

namespace Zephrun {

// A zone's sky, which follows the camera and the bend. So far it only stands there.
class SkyboxController : public Component {
    REFLECTED
public:
    std::shared_ptr<const Material> m_lowSkyboxMaterial; // in its place on weak devices
};

} // namespace Zephrun
