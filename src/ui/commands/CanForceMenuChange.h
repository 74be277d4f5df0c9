#pragma once

namespace Zephrun {

// Decides whether an external request, such as a link, may change the menu page.
class CanForceMenuChange {
public:
    // Returns false during a dialog, the tutorial or a run, and while a run is being prepared.
    static bool ShouldChangeMenu();
};

} // namespace Zephrun
