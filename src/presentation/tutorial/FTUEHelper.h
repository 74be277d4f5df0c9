#pragma once

#include "core/Platform.h"

namespace Zephrun {

// The commands of the tutorial's buttons, and what those that replay it show. The landing page leaves a
// companion slot that has this component to the tutorial.
class FTUEHelper : public Component {
    REFLECTED
public:
    void StartGame();
    void ResetFTUETutorials();
    void SkipFTUE();

    // --- For bindings ---
    bool IsReplayRequested() const; // for the next run
    bool CanRequestReplay() const { return !IsReplayRequested(); }
};

} // namespace Zephrun
