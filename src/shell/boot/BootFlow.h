#pragma once

namespace Zephrun {

// The screen that stands while the game loads. It comes with the game's start; until then there is none to
// hide.
class BootFlow {
public:
    static void HideCanvas() {}
};

} // namespace Zephrun
