#pragma once

#include "core/Platform.h"
#include "core/systems/ISystem.h"

namespace Zephrun {

class PlayerState;
class PQPropertyList;

// Numbers the player's sessions and reports them as analytics events. A session ends when the player has been
// away for more than 30 minutes, and may continue across a restart. The number is the statistic
// NumSessions_TotalProfile, with a backup in the save.
class SessionTracker : public Entity, public ISystem {
    REFLECTED
public:
    // 0 until the player's first login in this process.
    int32_t SessionID() const { return m_sessionID; }

    void ProcessSystemAction(SystemAction action, ISystemActionContext* context) override;
    // A login may replace the profile, and with it the session's number. Call this when the profile stays.
    void OnProfileReady();
    void ApplicationPause(bool paused);
    void ApplicationQuit();

private:
    void Event_WQNETLoginComplete(bool isOnline);
    void Event_PlayerStateLoadComplete(const PlayerState& state);
    void Event_OnPropertyStoreLoad(PQPropertyList& propertyList);
    void Event_OnPropertyStoreSave(PQPropertyList& propertyList);

    void RetrieveSessionID();
    void CheckForNewSession();
    void StartNewSession();
    void EndSession(bool unknownSessionLength);

    int32_t m_sessionID = 0;
    bool m_sessionIDInitialised = false;
    bool m_loginAttempted = false;
    int32_t m_backupSessionID = 0;
    // In milliseconds since 1970. Absences of up to a minute do not count as inactive.
    int64_t m_sessionStartTimestamp = 0;
    int64_t m_sessionSuspendedTimestamp = 0; // 0 if the player has never left
    int64_t m_totalMillisecondsSpentInactive = 0;
};

} // namespace Zephrun
