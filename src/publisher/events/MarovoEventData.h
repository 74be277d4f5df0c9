#pragma once

#include "platform/json/RecordJson.h"
#include "platform/reflection/Describe.h"

#include <cstdint>

namespace Zephrun {

// The player's data, which every event of the publisher's log repeats. Each event derives from it, starts
// with a copy and adds its own fields. The field names are the keys of the log.
struct MarovoEventData {
    REFLECTED_RECORD

    MarovoEventData() = default;
    MarovoEventData(const MarovoEventData&) = default;
    MarovoEventData& operator=(const MarovoEventData&) = default;
    virtual ~MarovoEventData() = default;
    virtual platform::JsonTree AsJson() const;
    // The player's data as the engine writes records: with plain numbers, and without the balances.
    std::string Json() const { return platform::ToJson(*this); }

    int32_t event_id = 0;
    int32_t server_id = 1;
    std::string role_id;
    std::string role_name;
    int32_t role_create_time = 0; // Unix time
    int32_t role_level = 0;
    int32_t party_id = 0;
    int32_t vip_level = 0;
    int32_t vip_remain = 0;
    int32_t svip_remain = 0;
    int32_t history_recharge = 0; // fen
    platform::JsonTree currency_balance_info{platform::JsonTree::Kind::Array};
    int32_t vip_type = 0;

protected:
    MarovoEventData(int32_t eventId, const MarovoEventData& player) : MarovoEventData(player) {
        event_id = eventId;
    }
};

// The player has logged in to a role. The game has only one, so it never sends this.
struct MarovoRoleLoginEventData : MarovoEventData {
    static constexpr int32_t EventId = 113;
    explicit MarovoRoleLoginEventData(const MarovoEventData& player) : MarovoEventData(EventId, player) {}
};

// The length of the previous play session.
struct MarovoSessionDurationEventData : MarovoEventData {
    static constexpr int32_t EventId = 126;
    MarovoSessionDurationEventData(int32_t seconds, const MarovoEventData& player)
        : MarovoEventData(EventId, player), session_duration(seconds) {}
    platform::JsonTree AsJson() const override;

    int32_t session_duration; // seconds
};

// The player has entered the game.
struct MarovoMainEventData : MarovoEventData {
    static constexpr int32_t EventId = 133;
    explicit MarovoMainEventData(const MarovoEventData& player) : MarovoEventData(EventId, player) {}
};

// A run has started.
struct MarovoTaskStartEventData : MarovoEventData {
    static constexpr int32_t EventId = 136;
    MarovoTaskStartEventData(int32_t taskId, std::string taskName, int32_t taskType,
                             const MarovoEventData& player)
        : MarovoEventData(EventId, player),
          task_id(taskId),
          task_name(std::move(taskName)),
          task_type(taskType) {}
    platform::JsonTree AsJson() const override;

    int32_t task_id;
    std::string task_name;
    int32_t task_type;
};

// A run has ended.
struct MarovoTaskFinishEventData : MarovoEventData {
    static constexpr int32_t EventId = 138;
    explicit MarovoTaskFinishEventData(const MarovoEventData& player) : MarovoEventData(EventId, player) {}
    platform::JsonTree AsJson() const override;

    int32_t task_id = 0;
    std::string task_name;
    int32_t step_id = 0;        // the number of revives
    int32_t task_used_time = 0; // seconds
    int32_t task_status = 0;    // 1 if the player quit
    int32_t task_type = 0;
};

// The player has reached a level of the XP ladder.
struct MarovoRoleLevelEventData : MarovoEventData {
    static constexpr int32_t EventId = 184;
    explicit MarovoRoleLevelEventData(const MarovoEventData& player) : MarovoEventData(EventId, player) {}
};

// The player's first real-money purchase.
struct MarovoFirstPayEventData : MarovoEventData {
    static constexpr int32_t EventId = 195;
    MarovoFirstPayEventData(std::string productId, int32_t amount, std::string goodsName,
                            const MarovoEventData& player)
        : MarovoEventData(EventId, player),
          iap_id(std::move(productId)),
          real_currency_amount(amount),
          goods_name(std::move(goodsName)) {}
    platform::JsonTree AsJson() const override;

    std::string iap_id;
    int32_t real_currency_amount; // fen
    std::string goods_name;
};

} // namespace Zephrun
