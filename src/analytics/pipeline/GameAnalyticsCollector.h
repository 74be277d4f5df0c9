#pragma once

#include <cstdint>

namespace Zephrun {

enum class RunType : int32_t;

// Creates the game's analytics events and queues them.
class GameAnalyticsCollector {
public:
    static void NewPlayerEvent();
    // Also starts a new count of events.
    static void SessionStartedEvent(int32_t sessionID);
    // The length is in seconds, or -1 if it is unknown.
    static void SessionEndedEvent(int32_t sessionID, int32_t sessionLength);
    static void RunStartEvent(RunType type);
};

} // namespace Zephrun
