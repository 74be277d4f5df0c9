#include "analytics/SessionTracker.h"

#include "analytics/pipeline/GameAnalyticsCollector.h"
#include "core/events/PQEventDispatch.h"
#include "core/log/PQOutput.h"
#include "core/save/PQPropertyStore.h"
#include "core/time/PQTime.h"
#include "profile/PlayerStateWriter.h"
#include "profile/PlayerStats.h"
#include "server/ServerDispatch.h"

namespace Zephrun {

DESCRIBE_ROWS(SessionTracker, Event_WQNETLoginComplete, Event_PlayerStateLoadComplete,
              Event_OnPropertyStoreLoad, Event_OnPropertyStoreSave)
const ClassInfo SessionTracker::s_class("SessionTracker", {}, nullptr, Described::rows);

namespace {

constexpr std::string_view BackupSessionID = "BackupSessionID";
constexpr std::string_view SessionStartedTimestamp = "SessionStartedTimestamp";
constexpr std::string_view SessionSuspendedTimestamp = "SessionSuspendedTimestamp";

constexpr int32_t UnknownActiveTime = -1;
constexpr int32_t LowestValidSessionID = 1;
constexpr int64_t InactiveGracePeriod = 60'000;         // milliseconds
constexpr int64_t MaxInactiveSessionTime = 30 * 60'000; // milliseconds

int32_t CountedSessions() {
    return static_cast<int32_t>(PlayerStats::GetStat(PlayerStats::Stat::NumSessions_TotalProfile));
}

void CountSessions(std::string description, int64_t count) {
    PlayerStateWriter writer(std::move(description));
    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::NumSessions, count);
    writer.Dispose();
}

} // namespace

void SessionTracker::ProcessSystemAction(SystemAction action, ISystemActionContext*) {
    switch (action) {
    case SystemAction::AppInitialise:
        PQEventDispatch::RegisterInterest(EventNames::WQNETLoginComplete, this);
        // After the statistics have taken the profile's values.
        PQEventDispatch::RegisterInterest(EventNames::PlayerStateLoadComplete, this,
                                          PQEventDispatch::Priority::Low);
        PQEventDispatch::RegisterInterest(EventNames::OnPropertyStoreLoad, this);
        PQEventDispatch::RegisterInterest(EventNames::OnPropertyStoreSave, this);
        return;
    case SystemAction::AppShutdown:
        return PQEventDispatch::UnregisterAllInterests(this);
    case SystemAction::Configure:
    case SystemAction::Initialise:
    case SystemAction::Shutdown:
        return;
    }
    PQOutput::LogError(
        Format("SessionTracker can't handle the system action {0}.", static_cast<int32_t>(action)));
}

// --- Pause and quit ---

void SessionTracker::ApplicationPause(bool paused) {
    if (!paused) return CheckForNewSession();
    m_sessionSuspendedTimestamp = PQTime::GetUnixTimestampMilliseconds();
    if (PlayerState::Instance()) PQPropertyStore::Save(); // while the game starts, there is nothing to save
}

// A desktop closes the game without a pause. The controller saves right after this.
void SessionTracker::ApplicationQuit() {
    if (!Engine::Get().IsSuspended()) m_sessionSuspendedTimestamp = PQTime::GetUnixTimestampMilliseconds();
}

// --- The session's number, which is known after a login ---

void SessionTracker::Event_WQNETLoginComplete(bool) {
    if (m_sessionIDInitialised) return;
    m_loginAttempted = true;
    const ServerDispatch* const server = ServerDispatch::Instance();
    const bool willDownloadProfile =
        server && (server->PlayerStateFetchRequired() ||
                   server->GetSynchState() == ServerDispatch::SynchState::LoginPendingAccountChange);
    if (!willDownloadProfile) RetrieveSessionID();
}

void SessionTracker::Event_PlayerStateLoadComplete(const PlayerState&) { OnProfileReady(); }

void SessionTracker::OnProfileReady() {
    if (!m_sessionIDInitialised && m_loginAttempted) RetrieveSessionID();
}

void SessionTracker::RetrieveSessionID() {
    m_sessionID = std::max(CountedSessions(), m_backupSessionID);
    m_sessionIDInitialised = true;
    if (const int64_t missing = int64_t{m_sessionID} - CountedSessions(); missing > 0)
        CountSessions("Resolve session ID conflict", missing);
    CheckForNewSession();
}

// --- Sessions ---

void SessionTracker::CheckForNewSession() {
    if (!m_sessionIDInitialised) return;
    if (m_sessionID == 0) return StartNewSession();
    if (m_sessionSuspendedTimestamp == 0) {
        EndSession(/*unknownSessionLength*/ true);
        return StartNewSession();
    }
    const int64_t away = PQTime::GetUnixTimestampMilliseconds() - m_sessionSuspendedTimestamp;
    if (away <= InactiveGracePeriod) return;
    m_totalMillisecondsSpentInactive += away;
    if (away <= MaxInactiveSessionTime) return;
    EndSession(/*unknownSessionLength*/ false);
    StartNewSession();
}

void SessionTracker::StartNewSession() {
    m_sessionStartTimestamp = m_sessionSuspendedTimestamp = PQTime::GetUnixTimestampMilliseconds();
    m_totalMillisecondsSpentInactive = 0;
    CountSessions("Starting new session", 1);
    m_sessionID = CountedSessions();
    GameAnalyticsCollector::SessionStartedEvent(m_sessionID);
}

void SessionTracker::EndSession(bool unknownSessionLength) {
    if (m_sessionID < LowestValidSessionID) return;
    const int64_t length = (PQTime::GetUnixTimestampMilliseconds() - m_sessionStartTimestamp -
                            m_totalMillisecondsSpentInactive) /
                           1000;
    // The clock may have been set back, or the save may be damaged.
    const bool isKnown = !unknownSessionLength && length >= 0 && std::in_range<int32_t>(length);
    GameAnalyticsCollector::SessionEndedEvent(m_sessionID,
                                              isKnown ? static_cast<int32_t>(length) : UnknownActiveTime);
}

// --- Saving ---

void SessionTracker::Event_OnPropertyStoreSave(PQPropertyList& propertyList) {
    // Without a login the number stays unknown, and the backup must survive.
    propertyList.AddProperty(BackupSessionID, m_sessionIDInitialised ? m_sessionID : m_backupSessionID);
    propertyList.AddProperty(SessionStartedTimestamp, m_sessionStartTimestamp);
    propertyList.AddProperty(SessionSuspendedTimestamp, m_sessionSuspendedTimestamp);
}

void SessionTracker::Event_OnPropertyStoreLoad(PQPropertyList& propertyList) {
    m_backupSessionID = propertyList.AsInt(BackupSessionID);
    m_sessionStartTimestamp = std::max<int64_t>(propertyList.AsLong(SessionStartedTimestamp), 0);
    m_sessionSuspendedTimestamp = std::max<int64_t>(propertyList.AsLong(SessionSuspendedTimestamp), 0);
    if (m_sessionStartTimestamp == 0) m_sessionStartTimestamp = PQTime::GetUnixTimestampMilliseconds();
}

} // namespace Zephrun
