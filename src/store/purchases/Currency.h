#pragma once

#include "core/systems/MonoSingleton.h"

namespace Zephrun {

// Marks the scene object of the game's currencies. The balances are in PlayerState.
class Currency : public MonoSingleton<Currency> {
    REFLECTED
};

} // namespace Zephrun
