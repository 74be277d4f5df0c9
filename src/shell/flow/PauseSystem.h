#pragma once

namespace Zephrun {

// Stops a run and lets it go on. It comes with the runs; until then there is no instance, as before the
// game's scene is loaded.
class PauseSystem {
public:
    static PauseSystem* Instance() { return nullptr; }
    bool IsPaused() const { return false; }
    void RequestPause(bool /*showQuitOption*/) {}
    void RequestUnpause() {}
};

} // namespace Zephrun
