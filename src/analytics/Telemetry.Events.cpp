#include "analytics/Telemetry.h"

namespace Zephrun {

// PENDING: Telemetry. Placeholders.
void Telemetry::A13_ProgressEventAction(const Event& /*theEvent*/, std::string_view /*eventState*/) {}
void Telemetry::A14_LeaderboardEventAction(const Event& /*theEvent*/, std::string_view /*eventState*/) {}
void Telemetry::A15_RankingEventAction(const Event& /*theEvent*/, std::string_view /*eventState*/) {}
void Telemetry::A16_GlobalEventAction(const Event& /*theEvent*/, std::string_view /*eventState*/) {}
void Telemetry::A17_DailyEventAction(const Event& /*theEvent*/, std::string_view /*eventState*/) {}

} // namespace Zephrun
