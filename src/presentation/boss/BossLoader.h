#pragma once

#include "core/Platform.h"
#include "presentation/boss/BossController.h"

namespace Zephrun {

// Loads the boss for a boss run.
// PENDING: BossLoader. Placeholder: no boss is ever loaded.
class BossLoader {
public:
    static bool IsBossLoaded() { return false; }
    static BossController* CurrentBoss() { return nullptr; }
    // The loader is a scene singleton; this waits until it exists.
    static Routine WaitOnInstance() { co_return; }
    static Routine LoadBoss(bool /*startBehaviour*/) { co_return; }
    static void UnLoadBoss() {}
};

} // namespace Zephrun
