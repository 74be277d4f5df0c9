/*
 * Pairs a chainable event builder with the tracker that creates it and sends its event. Each
 * setter stores one key and returns the same builder, so calls can be strung together up to Add.
 * The tracker holds the session number, the switches and the set of active groups. The builder
 * reaches it through a const pointer, so sending changes nothing in the tracker.
 */
#pragma once

#include "platform/json/JsonTree.h"

#include <cstdint>
#include <set>
#include <span>

namespace Zephrun {

class MarovoBigQueryTracker;

// Collects the values of one event for the publisher's analytics:
//
//     MarovoBigQueryTracker& tracker = MarovoSDKEvent::Instance().ZNEvent();
//     tracker.CreateBuilder("store", "opened", false).SetP1("ringstore").Add(201);
class MarovoBigQueryEventBuilder {
public:
    // Keeps the tracker's address, not a copy, so the tracker must still exist when Add is called.
    explicit MarovoBigQueryEventBuilder(const MarovoBigQueryTracker& tracker) : m_tracker(&tracker) {}

    // Adds the time and the session, and sends the event.
    bool Add(int32_t eventID);

    MarovoBigQueryEventBuilder& SetNetwork(int32_t wifi) { return Set("wifi", wifi); }
    // Add calls this itself through ConfigureBuilder, as it does SetTimeZoneOffset and
    // SetSessionId, so a caller need not.
    MarovoBigQueryEventBuilder& SetTime(int64_t milliseconds) { return Set("rts", milliseconds); }
    MarovoBigQueryEventBuilder& SetTimeZoneOffset(int32_t milliseconds) { return Set("rtzo", milliseconds); }
    MarovoBigQueryEventBuilder& SetSessionId(int32_t id) { return Set("usid", id); }
    // The flag is written inverted: a forced event is not on demand and gets "false".
    MarovoBigQueryEventBuilder& SetOnDemand(bool forced) { return Set("oDE", forced ? "false" : "true"); }
    MarovoBigQueryEventBuilder& SetGroupId(std::string_view id) { return Set("gid", id); }
    MarovoBigQueryEventBuilder& SetEventId(std::string_view id) { return Set("eid", id); }
    MarovoBigQueryEventBuilder& SetElapsedTime(int64_t time) { return Set("res", time); }
    MarovoBigQueryEventBuilder& SetP1(std::string_view value) { return Set("p1", value); }
    MarovoBigQueryEventBuilder& SetP2(std::string_view value) { return Set("p2", value); }
    MarovoBigQueryEventBuilder& SetP3(int64_t value) { return Set("p3", value); }
    MarovoBigQueryEventBuilder& SetP4(int64_t value) { return Set("p4", value); }
    MarovoBigQueryEventBuilder& SetP5(std::string_view value) { return Set("p5", value); }
    MarovoBigQueryEventBuilder& SetCustomData(std::string_view data) { return Set("data", data); }

private:
    MarovoBigQueryEventBuilder& Set(std::string_view key, std::string_view value);
    // Numbers are stored as text, so SetP3(5) writes "5". The 32-bit setters widen to this
    // overload.
    MarovoBigQueryEventBuilder& Set(std::string_view key, int64_t value);
    MarovoBigQueryEventBuilder& Set(std::string_view key, const char* value) {
        return Set(key, std::string_view(value));
    }

    const MarovoBigQueryTracker* m_tracker;
    platform::JsonTree Data{platform::JsonTree::Kind::Object};
};

// Sends events to the publisher's analytics. The game itself reports through MarovoSDKEvent::SendEventData.
class MarovoBigQueryTracker {
public:
    // Both ids must contain text.
    MarovoBigQueryEventBuilder CreateBuilder(std::string_view groupId, std::string_view eventId,
                                             bool forceActive);
    void ConfigureBuilder(MarovoBigQueryEventBuilder& builder) const;
    // Throws InvalidArgumentError for blank data, unless IsDisabled is set.
    void AddEvent(int32_t eventID, std::string_view data) const;

    bool IsGroupActive(std::string_view groupId) const;
    // Replaces the whole set, whereas AddActiveGroup extends it. A group given twice is kept once.
    void SetActiveGroups(std::span<const std::string> groups);
    void AddActiveGroup(std::string group) { ActiveGroupIds.insert(std::move(group)); }
    void ClearActiveGroups() { ActiveGroupIds.clear(); }

    // Sent with each event as "usid"; it is -1 until a session number is assigned.
    int32_t SessionId = -1;
    bool IsDisabled = false;
    // Makes IsGroupActive accept every group, but IsDisabled still overrules it.
    bool EnableAllGroups = false;
    bool ReportOnDemand = false;
    std::string EventID; // of the last builder, as "group-event"

private:
    // The transparent comparison lets IsGroupActive search with a string_view without building a
    // string.
    std::set<std::string, std::less<>> ActiveGroupIds;
};

} // namespace Zephrun
