#pragma once

#include "core/Platform.h"

namespace platform {
class Camera;
}

namespace Zephrun {

// Makes the camera on its object known by the object's tag: pages are drawn by the camera of their kind.
class GuiPageCamera : public Component {
    REFLECTED
public:
    // None when there is no camera of this tag yet.
    static Camera* GetCameraFromTag(std::string_view tag);

protected:
    void OnCreate() override;
};

} // namespace Zephrun
