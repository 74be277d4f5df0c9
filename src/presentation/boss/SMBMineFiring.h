#pragma once

#include "core/Platform.h"
#include "platform/animation/StateBehaviour.h"

namespace Zephrun {

// Fires the boss's first primed mine when the boss's animator leaves a state.
class SMBMineFiring : public StateBehaviour {
    REFLECTED
protected:
    void OnStateExit() override;
};

} // namespace Zephrun
