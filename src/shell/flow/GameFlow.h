#pragma once

#include <cstdint>

namespace Zephrun {

class Event;

enum class RunType : int32_t { FreeRun = 0, Mission = 1, Event = 2 };

// Takes the game from the menus into a run and back.
// PENDING: GameFlow. Placeholder: there is no instance, so no run can start.
class GameFlow {
public:
    static GameFlow* Instance() { return nullptr; }
    bool RunInProgress() const { return false; }
    void GameStartSelected(RunType /*type*/, const Event* /*currentEvent*/) {}
};

} // namespace Zephrun
