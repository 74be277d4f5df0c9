#include "analytics/Telemetry.h"

namespace Zephrun {

// PENDING: Telemetry. Placeholders.
void Telemetry::SetRunType(RunType /*type*/) {}
RunType Telemetry::GetRunType() { return {}; }
void Telemetry::SetRunEvent(const std::shared_ptr<Event>& /*event*/) {}
const Event* Telemetry::GetRunEvent() { return nullptr; }
void Telemetry::SetLastCollidedHazard(std::string_view /*hazardName*/) {}
void Telemetry::A4_EndRun(std::string_view /*reason*/) {}
void Telemetry::A7_RunStageEnd(bool /*death*/) {}
void Telemetry::A24_RunRevive(std::string_view /*reviveType*/, std::string_view /*reviveSource*/,
                              int32_t /*cost*/) {}
void Telemetry::Event_StartRunning() {}
void Telemetry::Event_EnterTunnel() {}

} // namespace Zephrun
