#pragma once

#include <cstdint>

namespace Zephrun {

class PlayerStateWriter;

// Will lead new players through their first runs. So far every tutorial is over.
class FTUEManager {
public:
    enum class Phase : int32_t { FTUE_Run_With_Second_Character = 8 };

    static bool IsPhaseComplete(Phase /*phase*/) { return true; }
    static bool IsFTUEActive() { return false; }
    static bool GameplayTutorialInProgress() { return false; }
    static bool ShowUmbrikTutorial() { return false; }
    static bool ShowBrakkaTutorial() { return false; }
    static bool ShowBossTutorial() { return false; }
    static bool ShowJunctionTutorial() { return false; }
    // Will log the steps that were reported since the last writer into the profile.
    static void PostTelemetryEvents(PlayerStateWriter& /*writer*/) {}

    static bool ShowCrocanTutorial() { return false; }
};

} // namespace Zephrun
