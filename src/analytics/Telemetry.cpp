/*
 * Delivers the telemetry events and supplies values they share. Outside a run an event goes
 * straight to PQPlugin. During one it joins a list in the engine's state, which FlushCachedEvent
 * sends in the order of arrival. The Add helpers read progress and league from the profile,
 * PlayerStats and ServerDispatchEvents, and allow for each of these being absent.
 */
#include "analytics/Telemetry.h"

#include "analytics/EventLog.h"
#include "analytics/PQPlugin.h"
#include "profile/PlayerState.h"
#include "profile/SpriteInventory.h"
#include "server/ServerDispatchEvents.h"
#include "shell/flow/GameFlow.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

namespace Zephrun {

DESCRIBE(Telemetry, MonoSingleton<Telemetry>, m_ClientEventPriorityLevel, m_acceptedUIScreensForTouchMetrics,
         Event_StartRunning, Event_EnterTunnel, Event_InitialGameLoadComplete, Event_PlayerStateLoadComplete,
         Event_MenuSystemOpened)

namespace {

using Stat = PlayerStats::Stat;

// The events of the current run.
struct RunCache {
    std::vector<TelemetryEvent> m_telemetryEvents;
};

} // namespace

// --- Sending ---

void Telemetry::SendTelemetryEventInternal(TelemetryEvent event) {
    if (!GameFlow::RunInProgress()) return PQPlugin::Analytics::SendTelemetryEvent(event);
    Engine::State<RunCache>().m_telemetryEvents.push_back(std::move(event));
    // Other components may still report something after the flush of a pause or of quitting.
    if (Engine::Get().IsSuspended() || Engine::Get().IsQuitting()) FlushCachedEvent();
}

void Telemetry::FlushCachedEvent() {
    // The exchange empties the list before the first send, so an event queued while sending lands
    // in the new list and does not disturb the loop.
    for (const TelemetryEvent& event : std::exchange(Engine::State<RunCache>().m_telemetryEvents, {}))
        PQPlugin::Analytics::SendTelemetryEvent(event);
    EventLog::Flush(); // the game may be paused in the middle of a run
}

// --- Values that many events have ---

void Telemetry::AddProgress(TelemetryEvent& event, DurationUnit unit) {
    // A missing profile costs just the XP key. Missing stats end the function and leave out all
    // the totals.
    if (const PlayerState* profile = PlayerState::Instance()) event.AddParameter("XP", profile->XP);
    if (PlayerStats::IsNull()) return;
    event.AddParameter("PlaysTotal", PlayerStats::GetStat(Stat::NumberOfRuns_TotalProfile));
    event.AddParameter("MissionsCompletedTotal", PlayerStats::GetStat(Stat::MissionsCompleted_TotalProfile));
    event.AddParameter("RunDistanceTotal", PlayerStats::GetStat(Stat::DistanceRun_TotalProfile));
    if (unit == DurationUnit::Seconds)
        event.AddParameter("RunDurationTotal", Seconds(Stat::TimeRun_TotalProfile));
    else
        event.AddParameter("RunDurationTotal", PlayerStats::GetStat(Stat::TimeRun_TotalProfile));
}

void Telemetry::AddCommonTelemetryData(TelemetryEvent& event) {
    AddProgress(event, DurationUnit::Seconds);
    // Text in both cases, so that the key is present even without the manager.
    event.AddParameter("CurrentLeague",
                       ServerDispatchEvents::NotNull() ? ToText(ServerDispatchEvents::PlayerRank()) : "");
}

std::string Telemetry::GetSceneLocationForMetrics() {
    const GuiPage* page = DialogSystem::Instance()->CurrentPage();
    if (!page) page = MenuSystem::Instance()->CurrentPage();
    return page ? page->Name() : "";
}

std::string Telemetry::SpriteInventoryState() {
    return Format("{0}|{1}", SpriteInventory::GetNumSprites(), SpriteInventory::NumUnlockedSlots());
}

float Telemetry::Seconds(Stat milliseconds) {
    // The cast comes before the division to keep the fraction: 1500 milliseconds give 1.5.
    return static_cast<float>(PlayerStats::GetStat(milliseconds)) / 1000;
}

const PlayerState& Telemetry::Profile() {
    // Static, so that the returned reference stays valid after the call.
    static const PlayerState empty;
    const PlayerState* profile = PlayerState::Instance();
    return profile ? *profile : empty;
}

} // namespace Zephrun
