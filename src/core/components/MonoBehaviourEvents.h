#pragma once

#include "core/Platform.h"
#include "platform/objects/EventList.h"

namespace Zephrun {

// Raises events, wired in the scene file, when the component is enabled or disabled.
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
