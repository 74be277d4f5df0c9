#pragma once

namespace Zephrun {

// Reports what happens in the game as telemetry events.
// PENDING: Telemetry. Placeholder: it sends no events.
class Telemetry {
public:
    // True when the application resumes from a pause that it caused itself, such as a payment.
    static bool IsSameSession() { return false; }
    // Attributes the player's touches to the current screen from now on.
    static void UpdateTouchMetricsCurrentScreen() {}
};

} // namespace Zephrun
