#include "analytics/TrackingEvent.h"

#include "analytics/EventLog.h"
#include "core/Platform.h"

namespace Zephrun {
namespace {

struct TrackingState {
    bool m_inited = false;
};

} // namespace

void TrackingEvent::Initialise() { Engine::State<TrackingState>().m_inited = true; }
bool TrackingEvent::Inited() { return Engine::State<TrackingState>().m_inited; }

void TrackingEvent::Send(std::string_view eventName, Data eventData) {
    std::string text = "=========================\n";
    text.append(eventName).append("\n");
    for (const auto& [key, value] : eventData)
        text.append("\n").append(key).append(" : ").append(value).append("\n");
    EventLog::Append(EventLog::TrackingFile, text);
}

} // namespace Zephrun
