#pragma once

#include "core/systems/ISystem.h"

namespace Zephrun {

// Will count the play sessions. What it saves at a pause or at quit has to wait for the save's first load.
class SessionTracker : public ISystem {
public:
    void ProcessSystemAction(SystemAction, ISystemActionContext*) override {}
    void ApplicationPause(bool /*paused*/) {}
    void ApplicationQuit() {}
};

} // namespace Zephrun
