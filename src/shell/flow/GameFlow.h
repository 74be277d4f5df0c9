#pragma once

#include <cstdint>

namespace Zephrun {

class Event;

enum class RunType : int32_t { FreeRun = 0, Mission = 1, Event = 2 };

// Leads the game from the menus into a run and back. It comes with the runs; until then there is no instance,
// as before the game's scene is loaded.
class GameFlow {
public:
    static GameFlow* Instance() { return nullptr; }
    bool RunInProgress() const { return false; }
    void GameStartSelected(RunType /*type*/, const Event* /*currentEvent*/) {}
};

} // namespace Zephrun
