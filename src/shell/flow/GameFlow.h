#pragma once

#include "core/systems/MonoSingleton.h"

namespace Zephrun {

class Event;
class PlayerStateWriter;

enum class RunType : int32_t { FreeRun = 0, Mission = 1, Event = 2 };

// Takes the game from the menus into a run, and from the end of the run to the results page.
class GameFlow : public MonoSingleton<GameFlow> {
    REFLECTED
public:
    // Covers the screen, loads the run and raises "StartRunning". `currentEvent` is null outside live events.
    void GameStartSelected(RunType type, std::shared_ptr<Event> currentEvent);

    // True from the request for a run until the handlers of "StartRunning" have returned.
    bool RunIniting() const { return m_runIniting; }
    // True from then until the flow handles "EndRunning", which it does at the priority Normal.
    bool RunInProgress() const { return m_runInProgress; }
    // True if the last run ended while the game was paused.
    bool HasQuitFromRun() const { return m_hasQuitFromRun; }
    // Like RunInProgress, but also safe where there is no flow.
    static bool IsRunInProgress() { return NotNull() && Instance()->m_runInProgress; }

    // Holds the results back behind a dialog if the server cannot be reached.
    void CheckForNoInternet();

    // Tells the flow that the screen is covered.
    void OnGameSwipeComplete() { m_waitingForSwipeIn = false; }
    void OnGameSwipeRemoved() {}

protected:
    void OnStart() override;

private:
    void Event_EndRunning(PlayerStateWriter& writer, const std::string& reason);

    bool m_runIniting = false;
    bool m_runInProgress = false;
    bool m_hasQuitFromRun = false;
    bool m_waitingForSwipeIn = false;
};

} // namespace Zephrun
