#pragma once

#include "core/Platform.h"

namespace platform {
class Camera;
}

namespace Zephrun {

// Registers the camera on its object under the object's tag, so that each kind of page can find its camera.
class GuiPageCamera : public Component {
    REFLECTED
public:
    // Returns null if no camera with this tag is registered yet.
    static Camera* GetCameraFromTag(std::string_view tag);

protected:
    void OnCreate() override;
};

} // namespace Zephrun
