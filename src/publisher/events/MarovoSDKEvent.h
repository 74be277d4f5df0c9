#pragma once

#include "publisher/events/MarovoBigQuery.h"
#include "publisher/events/MarovoEventData.h"
#include "publisher/session/MarovoMoveBehaviourSingleton.h"

#include <map>

namespace Zephrun {

// A record of the publisher's cloud log. This edition fills it, but sends none.
struct MarovoAliyunEventData {
    int32_t app_id = 0;
    int32_t distributor_id = 0;
    int32_t platform_id = 0;
    int32_t channel_id = 0;
    int32_t event_id = 0;
    std::string event_date;
    std::string event_time;
    std::string open_id;
    std::string server_id;
    std::string role_id;
    std::string role_name;
    int32_t role_level = 0;
    std::string log_data;
    int32_t is_test = 0;
};

// The publisher's event log. It holds the player's data, from which every event is built:
//
//     PlayerState::UpdataMarovoSDKEventData();
//     MarovoSDKEvent& events = MarovoSDKEvent::Instance();
//     events.SendEventData(MarovoMainEventData::EventId, MarovoMainEventData(events.GetMarovoEventData()));
class MarovoSDKEvent : public MarovoMoveBehaviourSingleton<MarovoSDKEvent> {
    REFLECTED
public:
    void InitData() override;

    // --- The player's data ---
    // Called when a profile is loaded. `createTime` is the Unix time at which the player first played. Before
    // this and the login, the other calls do nothing.
    void CreateEventData(int32_t createTime);
    void UpdateEventCurrencybalanceinfo(const JsonTree& balances);
    void UpdateRoleLevel(int32_t level);
    void UpdateHistoryRechargel(int32_t moneyPaid);
    void UpdateVipLevelRemain(int32_t level, int32_t remain);
    const Zephrun::MarovoEventData& GetMarovoEventData() const { return m_eventData; }

    // An event is lost if no profile has been loaded yet.
    void SendEventData(int32_t eventId, const Zephrun::MarovoEventData& data) const;

    // --- Services that the game does not use ---
    // Dates the record of the cloud log. This edition does not send it, or the parameters.
    void ZNSendEvent(std::string_view eventName, const std::map<std::string, std::string>& parameters);
    const std::string& AppVersion() const { return m_appVersion; }
    void SetAppVersion(std::string version) { m_appVersion = std::move(version); }
    MarovoBigQueryTracker& ZNEvent() { return MarovoBigQuery; }
    // The time of the first start on this device, as Unix time.
    const std::string& ZNFirstRun() const { return m_firstRun; }
    const Zephrun::MarovoAliyunEventData& MarovoAliyunEventData() const { return m_aliyunEventData; }

private:
    void InitAliyunEventData();
    void ReadFirstRun();

    bool InitOnces = true;
    bool m_hasEventData = false;
    Zephrun::MarovoEventData m_eventData;
    Zephrun::MarovoAliyunEventData m_aliyunEventData;
    std::string m_firstRun;
    std::string m_appVersion;
    MarovoBigQueryTracker MarovoBigQuery;
};

} // namespace Zephrun
