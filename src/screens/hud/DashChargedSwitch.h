#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Shows an object only while a double tap starts the dash: with a full meter, but not on a turn, in a tunnel
// or on the tether.
class DashChargedSwitch : public Component {
    REFLECTED
protected:
    void OnFrame() override;

private:
    Ref<Object> m_target;
};

} // namespace Zephrun
