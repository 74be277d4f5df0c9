/*
 * Holds the player's data for the publisher's event log and sends events through the SDK. InitData
 * must run first, because CreateEventData returns early until then. CreateEventData in turn
 * enables the update methods and SendEventData. An event copies the player's data when it is
 * built, so updates have to come before that.
 */
#include "publisher/events/MarovoSDKEvent.h"

#include "platform/device/Preferences.h"
#include "platform/text/Format.h"
#include "platform/text/Parse.h"
#include "publisher/bridge/ZNUtil.h"
#include "publisher/session/MarovoSDKInit.h"
#include "publisher/session/MarovoSDKUtil.h"

namespace Zephrun {

DESCRIBE(MarovoSDKEvent, MarovoMoveBehaviourSingleton<MarovoSDKEvent>)

void MarovoSDKEvent::InitData() {
    // The exchange clears the flag and returns its old value, so the cloud record is filled once,
    // however often InitData runs.
    if (std::exchange(InitOnces, false)) InitAliyunEventData();
    ReadFirstRun();
}

void MarovoSDKEvent::InitAliyunEventData() {
    const MarovoConfigData& configuration = MarovoSDKUtil::Instance().MarovoConfigData();
    // The configuration holds the ids as text; one that is not a number becomes 0.
    const auto number = [](const std::string& id) { return ParseNumber<int32_t>(id).value_or(0); };
    m_aliyunEventData.app_id = number(configuration.app_id);
    m_aliyunEventData.distributor_id = number(configuration.distributor_id);
    m_aliyunEventData.platform_id = number(configuration.platform_id);
    m_aliyunEventData.channel_id = number(configuration.channel_id);
    m_aliyunEventData.open_id = MarovoSDKInit::Instance().Open_id;
}

void MarovoSDKEvent::ReadFirstRun() {
    if (Preferences::GetInt("ZNFirstRun") == 0) {
        // The mark is set along with the time, so later starts skip this block and the first time
        // is kept.
        Preferences::SetInt("ZNFirstRun", 1);
        Preferences::SetText("ZNFirstRunTime", ToText(ZNUtil::NowTimestampSecond()));
    }
    m_firstRun = Preferences::GetText("ZNFirstRunTime");
}

// --- The player's data ---

void MarovoSDKEvent::CreateEventData(int32_t createTime) {
    if (InitOnces) return;
    // Drops the values of a profile loaded earlier. Level, payments and balances return to their
    // defaults and must be updated again.
    m_eventData = {};
    // The account id serves as both id and name of the role. It is read here once, so a later
    // login needs another call.
    m_eventData.role_id = m_eventData.role_name = MarovoSDKInit::Instance().Open_id;
    m_eventData.role_create_time = createTime;
    m_hasEventData = true;
}

void MarovoSDKEvent::UpdateEventCurrencybalanceinfo(const JsonTree& balances) {
    if (m_hasEventData) m_eventData.currency_balance_info = balances;
}

void MarovoSDKEvent::UpdateRoleLevel(int32_t level) {
    if (m_hasEventData) m_eventData.role_level = level;
}

void MarovoSDKEvent::UpdateHistoryRechargel(int32_t moneyPaid) {
    if (m_hasEventData) m_eventData.history_recharge = moneyPaid;
}

void MarovoSDKEvent::UpdateVipLevelRemain(int32_t level, int32_t remain) {
    if (!m_hasEventData) return;
    m_eventData.vip_level = level;
    m_eventData.vip_remain = remain;
}

void MarovoSDKEvent::SendEventData(int32_t eventId, const Zephrun::MarovoEventData& data) const {
    // The id is passed apart from the data, so the caller must give the same one that the event
    // carries.
    if (m_hasEventData) MarovoSDKUtil::Instance().AdCustomizeEvent(eventId, data.AsJson().Write());
}

void MarovoSDKEvent::ZNSendEvent(std::string_view /*eventName*/,
                                 const std::map<std::string, std::string>& /*parameters*/) {
    if (InitOnces) return;
    const DateTime now = Time::UtcNow();
    m_aliyunEventData.event_date = now.ToLocal().ToText("M-d-yyyy");
    m_aliyunEventData.event_time = now.ToText("M-d-yyyy h:mm:ss tt");
}

} // namespace Zephrun
