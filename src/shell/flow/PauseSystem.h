#pragma once

namespace Zephrun {

// Pauses and resumes a run.
// PENDING: PauseSystem. Placeholder: there is no instance, so nothing pauses.
class PauseSystem {
public:
    static PauseSystem* Instance() { return nullptr; }
    bool IsPaused() const { return false; }
    void RequestPause(bool /*showQuitOption*/) {}
    void RequestUnpause() {}
};

} // namespace Zephrun
