#pragma once

namespace Zephrun {

// Spreads the building of the track over time: one piece, obstacle or object per physics step. Every frame
// allows at least one, so building also finishes while the game is frozen.
class BuildingPace {
public:
    // Counts one unit of work. Returns true if the next one must wait for the next frame.
    static bool SpendBudget();
};

} // namespace Zephrun
