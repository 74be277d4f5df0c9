#pragma once

#include "core/Platform.h"

namespace Zephrun {

class MonoBehaviourExtensions {
public:
    // Stops the routine that the variable holds, if any, and empties it.
    static void SafeStopCoroutine(RoutineHandle& handle) { std::exchange(handle, {}).Stop(); }
};

} // namespace Zephrun
