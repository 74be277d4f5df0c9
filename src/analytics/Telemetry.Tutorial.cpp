/*
 * Reports tutorial steps as FTUEAction events if a Telemetry instance exists and its priority
 * level admits them. One path leaves repeat checks to its caller and adds progress and league. The
 * other serves the fixed steps at the end: it asks FTUEManager first and sends just the step and
 * its priority.
 */
#include "analytics/Telemetry.h"

#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerState.h"
#include "server/ServerDispatchEvents.h"

namespace Zephrun {

// The caller remembers which steps it has reported.
void Telemetry::A1_LogFTUEEvent(std::string_view step_id, std::string_view step_name, int32_t priority) {
    // The null test must come first because the priority level is a member of the instance. A
    // client level of 0 admits priority 0 and drops 1.
    if (IsNull() || !Instance()->AllowFTUETelemetry(priority)) return;
    TelemetryEvent event("FTUEAction");
    event.AddParameter("StepID", step_id);
    event.AddParameter("StepName", step_name);
    AddProgress(event, DurationUnit::Milliseconds);
    event.AddParameter("CurrentLeague", ServerDispatchEvents::PlayerRank());
    event.AddParameter("EventPriority", priority);
    SendTelemetryEventInternal(std::move(event));
}

void Telemetry::LogStepOnce(const std::string& stepId, std::string_view stepName) {
    constexpr int32_t priority = 0;
    if (IsNull() || !Instance()->AllowFTUETelemetry(priority)) return;
    // Without a profile or manager the step is dropped unrecorded, so a later call can still
    // report it.
    if (!PlayerState::Instance() || FTUEManager::IsNull() || FTUEManager::HasTelemetryEventBeenSent(stepId))
        return;
    FTUEManager::LogFTUITelemetryEvent(stepId);
    TelemetryEvent event("FTUEAction");
    event.AddParameter("StepID", stepId);
    event.AddParameter("StepName", stepName);
    event.AddParameter("EventPriority", priority);
    SendTelemetryEventInternal(std::move(event));
}

// The ID is the key of the repeat check, so a changed ID counts as a new step.
void Telemetry::A1_LogBootFTUEEvent() { LogStepOnce("1.005.000", "Loading Screen Displayed"); }
void Telemetry::A1_LogDurableSpriteEquippedFTUEEvent() {
    LogStepOnce("4.150.000", "Durable Sprite Equipped");
}
void Telemetry::A1_LogDurableSpriteFirstRunFTUEEvent() {
    LogStepOnce("4.160.000", "First Run With Durable Sprite");
}
void Telemetry::A1_LogVIPBuyButtonClicked() { LogStepOnce("5.070.000", "VIP Buy Button Clicked"); }
void Telemetry::A1_VipModePurchased() { LogStepOnce("5.075.000", "VIP Mode Purchased"); }

} // namespace Zephrun
