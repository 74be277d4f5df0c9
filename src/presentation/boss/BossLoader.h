#pragma once

namespace Zephrun {

// Loads the boss for a boss run.
// PENDING: BossLoader. Placeholder: no boss is ever loaded.
class BossLoader {
public:
    static bool IsBossLoaded() { return false; }
};

} // namespace Zephrun
