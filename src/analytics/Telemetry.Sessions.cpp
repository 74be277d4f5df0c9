#include "analytics/Telemetry.h"

namespace Zephrun {

// PENDING: Telemetry. Placeholders.
void Telemetry::A6_SessionInfo() {}
void Telemetry::A23_BootTime() {}
void Telemetry::UpdateTouchMetricsCurrentScreen() {}
void Telemetry::A18_PlayerIDChange(std::string_view /*typeID*/, std::string_view /*oldID*/,
                                   std::string_view /*newID*/) {}

void Telemetry::OnCreate() { MonoSingleton::OnCreate(); }
void Telemetry::OnStart() {}
void Telemetry::OnSuspend(bool /*suspended*/) {}
bool Telemetry::IsSameSession() { return false; }
void Telemetry::SetRequestNotChangeSessionOnPause(bool /*request*/) {}
void Telemetry::Event_InitialGameLoadComplete() {}
void Telemetry::Event_PlayerStateLoadComplete(const PlayerState& /*state*/) {}
void Telemetry::Event_MenuSystemOpened() {}
void Telemetry::ApplicationQuit() {}

} // namespace Zephrun
