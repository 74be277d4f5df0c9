#include "analytics/PQPlugin.h"

#include "analytics/EventLog.h"
#include "platform/objects/Time.h"

namespace Zephrun {

// Events are separated by an empty line.
void PQPlugin::Analytics::SendTelemetryEvent(const TelemetryEvent& event) {
    std::string text = EventLog::IsEmpty(EventLog::TelemetryFile) ? "" : "\n";
    text.append(Time::LocalNow().ToText("dd/MM/yyyy HH:mm:ss")).append("\n");
    text.append(event.EventType()).append("\n");
    for (const auto& [key, value] : event.Parameters())
        text.append(key).append(": ").append(value).append("\n");
    EventLog::Append(EventLog::TelemetryFile, text);
}

} // namespace Zephrun
