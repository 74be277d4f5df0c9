#pragma once

#include <cstdint>

namespace Zephrun {

enum class RunType : int32_t;

// Turns what happens in the game into analytics events.
// PENDING: GameAnalyticsCollector. Placeholder: it creates no events.
class GameAnalyticsCollector {
public:
    static void RunStartEvent(RunType /*type*/) {}
    static void NewPlayerEvent() {}
};

} // namespace Zephrun
