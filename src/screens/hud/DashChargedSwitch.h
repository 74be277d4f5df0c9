#pragma once

#include "core/Platform.h"

namespace platform {
class CanvasGroup;
}

namespace Zephrun {

// Shows a group only while a double tap starts the dash.
class DashChargedSwitch : public Component {
    REFLECTED
protected:
    void OnFrame() override;

private:
    Ref<CanvasGroup> m_target;
};

} // namespace Zephrun
