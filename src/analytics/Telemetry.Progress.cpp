#include "analytics/Telemetry.h"

namespace Zephrun {

// PENDING: Telemetry. Placeholders.
void Telemetry::A8_LogMissionComplete(const Mission& /*mission*/) {}
void Telemetry::A27_PlayerLevelUp(int32_t /*previousLevel*/, int32_t /*currentLevel*/,
                                  std::span<const std::string> /*rewardedIds*/,
                                  std::span<const float> /*rewardedQuant*/,
                                  const std::vector<bool>& /*shouldNotify*/) {}
void Telemetry::A21_AdShown(std::string_view /*adProvider*/, bool /*rewarded*/, bool /*skipped*/) {}
void Telemetry::A25_NotificationDialogShown(bool /*confirmed*/) {}
void Telemetry::A26_RateMeDialogShown(std::string_view /*button*/) {}
void Telemetry::GridLaunchButtonTapped(std::string_view /*adName*/) {}
void Telemetry::GridAdView(std::string_view /*adName*/) {}
void Telemetry::GridAdTapped(std::string_view /*adName*/) {}

} // namespace Zephrun
