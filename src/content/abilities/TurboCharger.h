#pragma once

namespace Zephrun {

// A score bonus that lasts for a limited time.
// PENDING: TurboCharger. Placeholder: the turbo never runs.
class TurboCharger {
public:
    // Returns 0 while the turbo is not running.
    static float GetCurrentTurboChargeAdditionalMultiplier() { return 0; }
    static bool HasTurboChargeAdditionalMultiplier() { return false; }
    // Shows an advert and then starts the turbo.
    static void WatchAdForTurboCharge() {}
};

} // namespace Zephrun
