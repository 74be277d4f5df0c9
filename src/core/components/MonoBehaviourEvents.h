#pragma once

#include "core/Platform.h"
#include "platform/objects/EventList.h"

namespace Zephrun {

// Lets data say what happens whenever its object is switched on or off.
class MonoBehaviourEvents : public Component {
    REFLECTED
protected:
    void OnEnable() override { m_onEnable.Raise(); }
    void OnDisable() override { m_onDisable.Raise(); }

private:
    EventList m_onEnable;
    EventList m_onDisable;
};

} // namespace Zephrun
