#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Shows one of two objects: the first on a device that the player can tilt, and the second on a desktop.
class TiltSwitch : public Component {
    REFLECTED
protected:
    void OnCreate() override;

private:
    Ref<Object> m_ifTiltable;
    Ref<Object> m_otherwise;
};

} // namespace Zephrun
