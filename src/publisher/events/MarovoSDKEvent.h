#pragma once

#include "platform/json/JsonTree.h"
#include "publisher/session/MarovoMoveBehaviourSingleton.h"

namespace Zephrun {

// Reports the length of the previous play session.
// PENDING: MarovoEventData. The records in this file lack the base that holds the shared data.
struct MarovoSessionDurationEventData {
    static constexpr int32_t EventId = 126;
    int32_t session_duration; // seconds
};

// Reports that the player has entered the game.
struct MarovoMainEventData {
    static constexpr int32_t EventId = 133;
};

// Reports the start of a run.
struct MarovoTaskStartEventData {
    static constexpr int32_t EventId = 136;
    int32_t task_id;
    std::string task_name;
    int32_t task_type;
};

// Reports the end of a run.
struct MarovoTaskFinishEventData {
    static constexpr int32_t EventId = 138;
    int32_t task_id;
    std::string task_name;
    int32_t step_id;        // the number of revives
    int32_t task_used_time; // seconds
    int32_t task_status;    // 1 if the player quit
    int32_t task_type;
};

// Reports that the player has reached a level of the XP ladder.
struct MarovoRoleLevelEventData {
    static constexpr int32_t EventId = 184;
};

// Reports the player's first real-money purchase.
struct MarovoFirstPayEventData {
    static constexpr int32_t EventId = 195;
    std::string iap_id;
    int32_t real_currency_amount; // fen
    std::string goods_name;
};

// The publisher's event log. It sends the game's events together with their shared data.
// PENDING: MarovoSDKEvent. Placeholder: it drops every event.
class MarovoSDKEvent : public MarovoMoveBehaviourSingleton<MarovoSDKEvent> {
    REFLECTED
public:
    // --- Data shared by all events ---
    // Called when a profile is loaded. `createTime` is the Unix time at which the player first played.
    void CreateEventData(int32_t /*createTime*/) {}
    void UpdateEventCurrencybalanceinfo(const JsonTree& /*balances*/) {}
    void UpdateRoleLevel(int32_t /*level*/) {}
    void UpdateHistoryRechargel(int32_t /*moneyPaid*/) {}

    void SendEventData(int32_t /*eventId*/, const MarovoSessionDurationEventData& /*data*/) {}
    void SendEventData(int32_t /*eventId*/, const MarovoMainEventData& /*data*/) {}
    void SendEventData(int32_t /*eventId*/, const MarovoTaskStartEventData& /*data*/) {}
    void SendEventData(int32_t /*eventId*/, const MarovoTaskFinishEventData& /*data*/) {}
    void SendEventData(int32_t /*eventId*/, const MarovoRoleLevelEventData& /*data*/) {}
    void SendEventData(int32_t /*eventId*/, const MarovoFirstPayEventData& /*data*/) {}
};

} // namespace Zephrun
