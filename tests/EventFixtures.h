#pragma once

#include "core/time/PQTime.h"
#include "store/events/Event.h"

#include <functional>

// Live events for tests that need one without the server.

// An open event that lasts from an hour ago until in two days. `change` may edit the server's record before
// it is read.
inline std::shared_ptr<Zephrun::EventDefinition>
MakeEventDefinition(const std::function<void(Zephrun::EventDef&)>& change = {}) {
    using namespace Zephrun;
    EventDef data;
    const int64_t now = PQTime::GetUnixTimestampMilliseconds();
    data.m_eventId = 7;
    data.m_state = EventDef::Open;
    data.m_startTimeUTC = now - 3'600'000;
    data.m_endTimeUTC = now + 48 * 3'600'000;
    if (change) change(data);
    auto definition = std::make_shared<EventDefinition>();
    definition->CreateFromServerData(data);
    return definition;
}

inline std::shared_ptr<Zephrun::Event> MakeEvent(const std::function<void(Zephrun::EventDef&)>& change = {}) {
    return std::make_shared<Zephrun::Event>(MakeEventDefinition(change));
}

// An event with one parameter, such as "boss" or "zones".
inline std::shared_ptr<Zephrun::Event> MakeEventWith(const std::string& parameter, const std::string& value) {
    return MakeEvent([&](Zephrun::EventDef& data) {
        Zephrun::EventParamPair& pair = data.m_params.emplace_back();
        pair.m_key = parameter;
        pair.m_value = value;
    });
}
