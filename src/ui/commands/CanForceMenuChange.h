#pragma once

namespace Zephrun {

class CanForceMenuChange {
public:
    // Whether somebody from outside, such as a link, may lead the player to another page now.
    static bool ShouldChangeMenu();
};

} // namespace Zephrun
