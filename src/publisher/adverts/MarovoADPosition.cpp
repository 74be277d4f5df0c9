/*
 * Turns JSON into the data of the waterfall. MarovoADState merges each SDK report into the values
 * of earlier ones, while MarovoADPosition accepts a configuration entry only as a whole and then
 * limits how often its source is asked.
 */
#include "publisher/adverts/MarovoADPosition.h"

#include "platform/text/Parse.h"
#include "platform/text/Unicode.h"
#include "publisher/bridge/ZNUtil.h"

namespace Zephrun {

using platform::JsonTree;
using platform::ParseNumber;

void MarovoADState::Read(const JsonTree& report) {
    const auto read = [&](std::string_view key, std::string& field) {
        if (report.Find(key)) field = report.Text(key);
    };
    // The rest of a report with an unknown status is read too, so that it reaches its own position.
    if (report.Find("ad_status"))
        State = ZNUtil::GetZNADStateEnum(report.Text("ad_status")).value_or(ZNADStateEnum::adError);
    // An unknown type keeps the earlier one, whereas an unknown status becomes adError.
    if (const auto type = ZNUtil::GetZNADPositionEnum(report.Text("ad_type"))) PositionType = *type;
    read("sub_type", SubType);
    if (report.Find("is_complete")) IsComplete = platform::ToLower(report.Text("is_complete")) == "true";
    read("ad_position_id", AdPositionId);
    read("ad_errcode", AdErrcode);
    read("ad_errmsg", AdErrmsg);
    // The view configuration is a text that itself holds JSON, so it is parsed separately. If it
    // is no object the earlier size stays, but a width or height that is no number becomes 0.
    const std::optional<JsonTree> view = JsonTree::Parse(report.Text("ad_view_config"));
    if (!view || view->GetKind() != JsonTree::Kind::Object) return;
    AdViewConfigWidth = ParseNumber<int32_t>(view->Text("width")).value_or(0);
    AdViewConfigHeight = ParseNumber<int32_t>(view->Text("height")).value_or(0);
}

std::optional<MarovoADPosition> MarovoADPosition::Read(std::string id, const JsonTree& entry, double now) {
    const int32_t type = ParseNumber<int32_t>(entry.Text("ad_type")).value_or(0);
    const int32_t subType = ParseNumber<int32_t>(entry.Text("sub_type")).value_or(0);
    const bool isKnownType = type >= static_cast<int32_t>(ZNADPositionEnum::reward) &&
                             type <= static_cast<int32_t>(ZNADPositionEnum::native);
    // Also guards the cast below, which thus gets only values from reward to native. A sub_type
    // that is no number was read as 0 and is refused here.
    if (!isKnownType || subType <= 0 || entry.Text("channel_ad").empty()) return {};
    MarovoADPosition position;
    position.PositionType = static_cast<ZNADPositionEnum>(type);
    position.AdPositionId = std::move(id);
    position.ChannelAd = entry.Text("channel_ad");
    position.SubType = subType;
    position.SubTypeId = entry.Text("sub_type");
    position.m_preTime = now;
    return position;
}

// The first call passes whatever the interval. After that, with m_preTime at 100 and an interval
// of 60, a call at 150 is refused and changes nothing, while one at 165 passes and moves m_preTime
// to 165.
bool MarovoADPosition::WaitToFetch(double now) {
    if (std::exchange(m_firstFetch, false)) return true;
    if (now - m_preTime < Interval) return false;
    m_preTime = now;
    return true;
}

} // namespace Zephrun
