#pragma once

#include "core/systems/MonoSingleton.h"
#include "shell/flow/UnfinishedRun.h"

namespace Zephrun {

enum class RunType : int32_t { FreeRun = 0, Mission = 1, Event = 2 };

// Takes the game from the menus into a run, and from the end of the run to the results page.
class GameFlow : public MonoSingleton<GameFlow> {
    REFLECTED
public:
    // Covers the screen, loads the run and raises "StartRunning". `currentEvent` is null outside live events.
    void GameStartSelected(RunType type, std::shared_ptr<Event> currentEvent);

    // True from the request for a run until the handlers of "StartRunning" have returned.
    bool RunIniting() const { return m_runIniting; }
    // True from then until the flow handles "EndRunning", which it does at the priority Normal. A pause and
    // the offer of a revive belong to the run, and the results do not. Without a flow there is no run.
    static bool RunInProgress() { return NotNull() && Instance()->m_runInProgress; }
    static bool RunInitingOrInProgress() {
        return NotNull() && (Instance()->m_runIniting || Instance()->m_runInProgress);
    }
    // True if the last run ended while the game was paused.
    bool HasQuitFromRun() const { return m_hasQuitFromRun; }

    // Why a run has ended. "EndRunning" carries one of these texts, and telemetry reports it.
    struct EndReason {
        static constexpr std::string_view Completed = "Completed"; // a death, or the end of the game
        static constexpr std::string_view Cancelled = "Cancelled"; // the player has quit the run
        static constexpr std::string_view EndedByMission = "EndedByMission";
    };
    // Raises "EndRunning" in a transaction of its own. Every run ends here.
    static void EndRun(std::string transactionDescription, std::string_view reason);
    // The end of the game also ends a run, with all that the run has brought so far. Call this while the
    // managers can still save.
    static void EndRunBeforeQuit();

    // Keeps the results of the last run closed, if the next one follows at once.
    void SkipResults() { m_openingResults.Stop(); }
    // Holds the results back behind a dialog if the server cannot be reached.
    void CheckForNoInternet();

    // Tells the flow that the screen is covered.
    void OnGameSwipeComplete() { m_waitingForSwipeIn = false; }
    void OnGameSwipeRemoved() {}

protected:
    void OnStart() override;
    void OnSuspend(bool suspended) override;

private:
    // --- Starting a run ---
    Routine RequestRun(RunType type, std::shared_ptr<Event> currentEvent);
    Routine ResetTrackForEvent(std::shared_ptr<Event> currentEvent);
    Routine LoadBoss();
    Routine RequestRunLoading(RunType type);
    // No step of a run request has a timeout, so development builds log a step that takes too long.
    void LogIfStillWaitingFor(std::string_view what);
    Routine ReportLongWait(std::string_view what);

    // --- Ending a run ---
    void Event_EndRunning(PlayerStateWriter& writer, const std::string& reason);
    Routine OpenResults(float delay);
    Routine ShowNoInternetDialog();

    // --- A run that the last session could not end ---
    void Event_OnPropertyStoreSave(PQPropertyList& properties);
    void Event_OnPropertyStoreLoad(PQPropertyList& properties);
    Routine BookLastRun(std::shared_ptr<Event> event);

    // --- Reports to the publisher and the attribution service ---
    void StrarRunEvent(RunType type, std::shared_ptr<Event> currentEvent);
    void EndRunEvent(const std::string& reason) const;
    static void SendRunEndTracking(const std::string& reason);

    bool m_runIniting = false;
    bool m_runInProgress = false;
    bool m_hasQuitFromRun = false;
    bool m_waitingForSwipeIn = false;
    bool m_noInternetDetected = false;
    RoutineHandle m_longWaitReport;
    RoutineHandle m_openingResults;
    std::optional<UnfinishedRun> m_lastRun; // until it is booked
    RoutineHandle m_booking;

    // What the publisher was told at the start of the run.
    RunType m_EventRunType = RunType::FreeRun;
    std::shared_ptr<Event> m_EventCurrentEvent;
    float m_EventStartTime = 0;   // real seconds
    bool m_EventTutorial = false; // the tutorial run with the second character was complete
};

} // namespace Zephrun
