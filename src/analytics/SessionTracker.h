#pragma once

#include "core/systems/ISystem.h"

namespace Zephrun {

// Counts play sessions. It must not save on pause or quit before the save has been loaded.
// PENDING: SessionTracker. Placeholder: it counts nothing.
class SessionTracker : public ISystem {
public:
    void ProcessSystemAction(SystemAction, ISystemActionContext*) override {}
    void ApplicationPause(bool /*paused*/) {}
    void ApplicationQuit() {}
};

} // namespace Zephrun
