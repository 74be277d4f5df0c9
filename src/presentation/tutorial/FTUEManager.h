#pragma once

#include <cstdint>

namespace Zephrun {

class PlayerStateWriter;

// The tutorial (first-time user experience), which guides new players through their first runs.
// PENDING: FTUEManager. Placeholder: every phase counts as complete, and only one phase is declared.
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
    // Records in the profile the tutorial steps that were reported since the last transaction.
    static void PostTelemetryEvents(PlayerStateWriter& /*writer*/) {}

    static bool ShowCrocanTutorial() { return false; }
};

} // namespace Zephrun
