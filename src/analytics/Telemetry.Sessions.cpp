/*
 * Follows the app from boot through suspend and resume to quit, and reports the session around it.
 * Initial session data goes to PQPlugin when the player state has loaded and when a new session
 * begins on resume; final data goes there on suspend and quit, followed by a flush of the cached
 * events. Suspending decides whether the coming resume continues the same session, and resuming
 * reads and clears that decision one frame later. The SessionInfo, BootTime and PlayerIDChange
 * events are built here too.
 */
#include "analytics/Telemetry.h"

#include "analytics/PQPlugin.h"
#include "core/events/PQEventDispatch.h"
#include "profile/PlayerState.h"
#include "profile/SpriteInventory.h"
#include "publisher/legal/AgeLimitManager.h"
#include "publisher/plugin/PQPluginController.h"
#include "server/ServerDispatch.h"
#include "server/friends/BXPluginSocial.h"
#include "shell/boot/BootFlow.h"
#include "shell/device/SupportedDevices.h"
#include "store/vip/VipManager.h"

namespace Zephrun {
namespace {

// Both flags work once. The next suspend uses up the request and turns it into IsSameSession,
// which the resume after it uses up in turn.
struct TelemetrySession {
    bool RequestNotChangeSessionOnPause = false;
    bool IsSameSession = false;
};

TelemetrySession& CurrentSession() { return Engine::State<TelemetrySession>(); }

// Empty if the player has never logged in to the network.
std::string SocialId(BXSocialNetworkType network) {
    const std::shared_ptr<BXSocialUser> user = BXPluginSocial::LocalUser(network);
    return user ? user->id : "";
}

std::string WholeSeconds(PlayerStats::Stat milliseconds) {
    // Whole-number division drops the rest: 59,999 milliseconds are reported as 59.
    return ToText(PlayerStats::GetStat(milliseconds) / 1000);
}

} // namespace

bool Telemetry::IsSameSession() { return CurrentSession().IsSameSession; }
void Telemetry::SetRequestNotChangeSessionOnPause(bool request) {
    CurrentSession().RequestNotChangeSessionOnPause = request;
}

// --- The course of a session ---

void Telemetry::OnCreate() {
    MonoSingleton::OnCreate();
    // Only the component that is the singleton subscribes. A duplicate would otherwise send the
    // final parameters a second time on quit.
    if (Instance() == this)
        PQPluginController::OnGameApplicationQuit() += {this, &Telemetry::ApplicationQuit};
}

void Telemetry::OnStart() {
    using enum PQEventDispatch::Priority;
    PQEventDispatch::RegisterInterest(EventNames::StartRunning, this);
    PQEventDispatch::RegisterInterest(EventNames::EnterTunnel, this);
    // The lowest priority lets the other listeners finish first, so that the session data is read
    // after they have reacted to the load.
    PQEventDispatch::RegisterInterest(EventNames::InitialGameLoadComplete, this, Lowest);
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateLoadComplete, this, Lowest);
    PQEventDispatch::RegisterInterest(EventNames::MenuSystemOpened, this);
}

void Telemetry::Event_InitialGameLoadComplete() {
    A1_LogBootFTUEEvent();
    A23_BootTime();
    A6_SessionInfo();
    // Tells OnSuspend that the boot event has been logged and need not be made up for.
    m_ftueBootMetricLoaded = true;
}

void Telemetry::Event_PlayerStateLoadComplete(const PlayerState&) { AddInitialSessionParameters(); }
void Telemetry::Event_MenuSystemOpened() { FlushCachedEvent(); }

void Telemetry::OnSuspend(bool suspended) {
    if (!suspended) {
        StartRoutine(ResumeSession());
        return;
    }
    // If the app is suspended before the first load is complete, the boot event is logged now. The
    // exchange sets the flag, so later suspends do not log it again.
    if (!std::exchange(m_ftueBootMetricLoaded, true)) A1_LogBootFTUEEvent();
    TelemetrySession& session = CurrentSession();
    // One request covers one pause. A second suspend without a new request finds false here and so
    // ends the session.
    session.IsSameSession = std::exchange(session.RequestNotChangeSessionOnPause, false);
    // The final parameters are set before the flush, so PQPlugin already has them when the cached
    // events go out.
    AddFinalSessionParameters();
    FlushCachedEvent();
}

// Waits for the next frame, because the other components that are resumed now still ask IsSameSession().
Routine Telemetry::ResumeSession() {
    co_await NextFrame();
    // In a continued session neither the initial parameters nor a SessionInfo event are sent
    // again.
    if (std::exchange(CurrentSession().IsSameSession, false)) co_return;
    AddInitialSessionParameters();
    A6_SessionInfo();
}

void Telemetry::ApplicationQuit() {
    // Undoes the subscription made in OnCreate, so a repeated quit signal does not report the end
    // twice.
    PQPluginController::OnGameApplicationQuit() -= {this, &Telemetry::ApplicationQuit};
    AddFinalSessionParameters();
    FlushCachedEvent();
}

void Telemetry::AddInitialSessionParameters() const {
    const VipManager* vip = VipManager::Instance();
    PQPlugin::Analytics::InitialSession session;
    session.PlayerID = ToText(ServerDispatch::SafeLocalPlayerID());
    session.FacebookID = SocialId(BXSocialNetworkType::Facebook);
    session.GamecenterID = SocialId(BXSocialNetworkType::GameCenter);
    // Time that has run out can be negative, and is reported as 0, as it is without a VipManager.
    session.VipTimeRemaining = ToText(vip ? std::max(vip->GetRemainingVIPTimeInSeconds(), 0) : 0);
    session.SessionIndex = ToText(PlayerStats::GetStat(PlayerStats::Stat::NumSessions_TotalProfile));
    session.DeepLinkId = m_deepLinkId;
    PQPlugin::Analytics::InitialBXSessionInfo(session);
}

void Telemetry::AddFinalSessionParameters() {
    using enum PlayerStats::Stat;
    const PlayerState* profile = PlayerState::Instance();
    // The final data is sent as a whole or not at all. The profile has to be checked here because
    // the age is read through it below.
    if (!profile || PlayerStats::IsNull() || !BXPluginSocial::LocalUser(BXSocialNetworkType::Facebook) ||
        !BXPluginSocial::LocalUser(BXSocialNetworkType::GameCenter))
        return;
    PQPlugin::Analytics::FinalSession session;
    session.PlayerID = ToText(ServerDispatch::SafeLocalPlayerID());
    session.FacebookID = SocialId(BXSocialNetworkType::Facebook);
    session.GamecenterID = SocialId(BXSocialNetworkType::GameCenter);
    session.SessionLength = WholeSeconds(TimeGameOpen_Session);
    session.PlayTime = WholeSeconds(TimeRun_Session);
    session.GraphicSettings = EnumName(SupportedDevices::getCurrentDeviceType());
    session.InboxVisits = ToText(PlayerStats::GetStat(InboxVisit_Session));
    session.Age = ToText(profile->PlayersAge);
    session.AgeRange = AgeLimitManager::GetAgeRangeLabel();
    PQPlugin::Analytics::FinalBXSessionInfo(session);
}

void Telemetry::UpdateTouchMetricsCurrentScreen() {
    const std::string location = GetSceneLocationForMetrics();
    // Without an instance no screen is accepted, but the location is still passed on.
    const bool isAccepted =
        NotNull() && std::ranges::count(Instance()->m_acceptedUIScreensForTouchMetrics, location) > 0;
    PQPlugin::Analytics::SetTouchMetricsScreenAndActivity(isAccepted, location);
}

// --- The events ---

void Telemetry::A6_SessionInfo() {
    using enum PlayerStats::Stat;
    const int64_t playerId = ServerDispatch::SafeLocalPlayerID();
    TelemetryEvent event("SessionInfo");
    event.AddParameter("PlayerID", playerId);
    // An ID of -1 stands for no player here, and the network IDs are then left out of the event.
    if (playerId != -1) {
        event.AddParameter("FacebookID", SocialId(BXSocialNetworkType::Facebook));
        event.AddParameter("GamecenterID", SocialId(BXSocialNetworkType::GameCenter));
    }
    AddCommonTelemetryData(event);
    event.AddParameter("SessionIndex", PlayerStats::GetStat(NumSessions_TotalProfile));
    event.AddParameter("GRBalance", Profile().Rings);
    event.AddParameter("KRRBalance", Profile().KorrinRings());
    event.AddParameter("IAPTotal", PlayerStats::GetStat(RealMoneyPurchases_TotalProfile));
    if (SpriteInventory::NotNull()) event.AddParameter("SpriteInventoryState", SpriteInventoryState());
    SendTelemetryEventInternal(std::move(event));
}

void Telemetry::A23_BootTime() {
    // Rounds to two decimals: 3.14159 becomes 314.159, then 314, then 3.14.
    const auto seconds = [](double time) { return ToText(std::round(time * 100) / 100); };
    const double bootScreen = BootFlow::NotNull() ? BootFlow::Instance()->TimeWhenLoaded() : 0;
    TelemetryEvent event("BootTime");
    // The first part is the time until the boot screen had loaded, the second the time since.
    // Loaded at 2.5 and called at 7.75, the parts are 2.5 and 5.25. The second part grows with the
    // clock, so this has to be called right when loading ends.
    event.AddParameter("LoadingTime",
                       Format("{0}|{1}", seconds(bootScreen), seconds(Time::Real() - bootScreen)));
    AddProgress(event, DurationUnit::Seconds);
    SendTelemetryEventInternal(std::move(event));
}

void Telemetry::A18_PlayerIDChange(std::string_view typeID, std::string_view oldID, std::string_view newID) {
    // The two IDs are not compared, so the caller decides what counts as a change.
    TelemetryEvent event("PlayerIDChange");
    event.AddParameter("IDType", typeID);
    event.AddParameter("OldID", oldID);
    event.AddParameter("NewID", newID);
    AddProgress(event, DurationUnit::Seconds);
    SendTelemetryEventInternal(std::move(event));
}

} // namespace Zephrun
