#pragma once

#include "core/systems/MonoSingleton.h"

namespace Zephrun {

// The registered system on which plain objects run their routines.
class CoroutineUtils : public MonoSingleton<CoroutineUtils> {
    REFLECTED
};

} // namespace Zephrun
