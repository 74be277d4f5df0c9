#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Switches a part of a page on and off with the phases of the tutorial.
// PENDING: FTUEUIComponent, FTUEManager. Placeholder: no page has it, and it never switches anything.
class FTUEUIComponent : public Component {
    REFLECTED
public:
    // Call this after something has changed that is not a phase, such as the team.
    void UpdateActivation() {}
};

} // namespace Zephrun
