/*
 * Builds analytics events as JSON objects and passes them to the publisher's SDK. CreateBuilder
 * starts a builder with the two ids, the caller chains setters on it, and Add goes back to the
 * tracker, which stamps the event and forwards the written text.
 */
#include "publisher/events/MarovoBigQuery.h"

#include "platform/Errors.h"
#include "platform/objects/Time.h"
#include "platform/text/Format.h"
#include "platform/text/Unicode.h"
#include "publisher/session/MarovoSDKUtil.h"

namespace Zephrun {
namespace {

void RequireText(std::string_view text, const char* error) {
    // Text of nothing but white space is refused as well, because it is trimmed first.
    if (Trim(text).empty()) throw InvalidArgumentError(error);
}

} // namespace

// --- MarovoBigQueryEventBuilder ---

bool MarovoBigQueryEventBuilder::Add(int32_t eventID) {
    // The stamp must come before Data.Write, or the sent text would lack it. The time is therefore
    // that of sending, not of CreateBuilder.
    m_tracker->ConfigureBuilder(*this);
    m_tracker->AddEvent(eventID, Data.Write());
    // This is also the result when the tracker is disabled and drops the event.
    return true;
}

MarovoBigQueryEventBuilder& MarovoBigQueryEventBuilder::Set(std::string_view key, std::string_view value) {
    Data.Set(key, value);
    return *this;
}

MarovoBigQueryEventBuilder& MarovoBigQueryEventBuilder::Set(std::string_view key, int64_t value) {
    return Set(key, std::string_view(ToText(value)));
}

// --- MarovoBigQueryTracker ---

MarovoBigQueryEventBuilder MarovoBigQueryTracker::CreateBuilder(std::string_view groupId,
                                                                std::string_view eventId,
                                                                bool /*forceActive*/) {
    RequireText(groupId, "Event group ID can't be null or empty!");
    RequireText(eventId, "Event ID can't be null or empty!");
    // "store" and "opened" give "store-opened". The next builder overwrites it.
    EventID = Format("{0}-{1}", groupId, eventId);
    return MarovoBigQueryEventBuilder(*this).SetGroupId(groupId).SetEventId(eventId);
}

void MarovoBigQueryTracker::ConfigureBuilder(MarovoBigQueryEventBuilder& builder) const {
    using std::chrono::milliseconds;
    const DateTime now = Time::UtcNow();
    // The offset is taken for the same moment as the time. A zone at UTC+8 gives 28800000.
    const auto offset = std::chrono::duration_cast<milliseconds>(DateTime::LocalOffset(now));
    builder.SetTime(now.ToUnixMilliseconds());
    builder.SetTimeZoneOffset(static_cast<int32_t>(offset.count()));
    builder.SetSessionId(SessionId);
}

void MarovoBigQueryTracker::AddEvent(int32_t eventID, std::string_view data) const {
    // This test comes first, so a disabled tracker does not throw for blank data.
    if (IsDisabled) return;
    RequireText(data, "Event data can't be null or empty!");
    MarovoSDKUtil::Instance().AdCustomizeEvent(eventID, data);
}

bool MarovoBigQueryTracker::IsGroupActive(std::string_view groupId) const {
    // AddEvent does not consult the groups, so asking is up to the caller.
    return !IsDisabled && (EnableAllGroups || ActiveGroupIds.contains(groupId));
}

void MarovoBigQueryTracker::SetActiveGroups(std::span<const std::string> groups) {
    ActiveGroupIds = {groups.begin(), groups.end()};
}

} // namespace Zephrun
