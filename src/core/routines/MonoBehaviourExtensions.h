#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Helpers for the coroutines of components.
class MonoBehaviourExtensions {
public:
    // Stops the handle's coroutine, if any, and clears the handle.
    static void SafeStopCoroutine(RoutineHandle& handle) { std::exchange(handle, {}).Stop(); }
};

} // namespace Zephrun
