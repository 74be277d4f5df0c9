#pragma once

namespace Zephrun {

// Will load the boss of a boss run.
class BossLoader {
public:
    static bool IsBossLoaded() { return false; }
};

} // namespace Zephrun
