#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Shows an object only while the dash meter is full and the dash has not begun.
class DashChargedSwitch : public Component {
    REFLECTED
protected:
    void OnFrame() override;

private:
    Ref<Object> m_target;
};

} // namespace Zephrun
