#pragma once

namespace Zephrun {

// Tells the analytics what happens in the game. Its events come with the analytics.
class Telemetry {
public:
    // Whether the application goes on after a pause of its own making, such as a payment.
    static bool IsSameSession() { return false; }
    // Which screen the player's touches belong to from now on.
    static void UpdateTouchMetricsCurrentScreen() {}
};

} // namespace Zephrun
