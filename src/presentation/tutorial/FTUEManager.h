#pragma once

#include <cstdint>

namespace Zephrun {

class PlayerStateWriter;

// Will lead new players through their first runs. So far every tutorial is over.
class FTUEManager {
public:
    enum class Phase : int32_t { FTUE_Run_With_Second_Character = 8 };

    static bool IsPhaseComplete(Phase /*phase*/) { return true; }
    // Will log the steps that were reported since the last writer into the profile.
    static void PostTelemetryEvents(PlayerStateWriter& /*writer*/) {}
};

} // namespace Zephrun
