#pragma once

#include "platform/json/JsonTree.h"
#include "publisher/session/MarovoMoveBehaviourSingleton.h"

namespace Zephrun {

// The length of the last play session.
struct MarovoSessionDurationEventData {
    static constexpr int32_t EventId = 126;
    int32_t session_duration; // seconds
};

// The player has entered the game.
struct MarovoMainEventData {
    static constexpr int32_t EventId = 133;
};

// The publisher's event log. Will send the game's events with their shared data; until then they are
// dropped.
class MarovoSDKEvent : public MarovoMoveBehaviourSingleton<MarovoSDKEvent> {
    REFLECTED
public:
    // --- The data that all events share ---
    // When a profile comes to life; the time is the Unix time at which its player began.
    void CreateEventData(int32_t /*createTime*/) {}
    void UpdateEventCurrencybalanceinfo(const JsonTree& /*balances*/) {}
    void UpdateRoleLevel(int32_t /*level*/) {}
    void UpdateHistoryRechargel(int32_t /*moneyPaid*/) {}

    void SendEventData(int32_t /*eventId*/, const MarovoSessionDurationEventData& /*data*/) {}
    void SendEventData(int32_t /*eventId*/, const MarovoMainEventData& /*data*/) {}
};

} // namespace Zephrun
