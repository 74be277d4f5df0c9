#pragma once

namespace Zephrun {

// Decides whether an external request, such as a link, may change the menu page.
class CanForceMenuChange {
public:
    // Returns false during a dialog, the tutorial or a run.
    static bool ShouldChangeMenu();
};

} // namespace Zephrun
