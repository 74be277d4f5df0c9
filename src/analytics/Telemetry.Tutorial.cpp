#include "analytics/Telemetry.h"

namespace Zephrun {

// PENDING: Telemetry. Placeholders.
void Telemetry::A1_LogFTUEEvent(std::string_view /*step_id*/, std::string_view /*step_name*/,
                                int32_t /*priority*/) {}
void Telemetry::A1_LogBootFTUEEvent() {}
void Telemetry::A1_LogDurableSpriteEquippedFTUEEvent() {}
void Telemetry::A1_LogDurableSpriteFirstRunFTUEEvent() {}
void Telemetry::A1_LogVIPBuyButtonClicked() {}
void Telemetry::A1_VipModePurchased() {}

} // namespace Zephrun
