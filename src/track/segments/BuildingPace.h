#pragma once

namespace Zephrun {

// Spreads the building of the track over time: one piece, obstacle or object for each physics step. The work
// is done in frames, each of which allows one at least, so that it also ends while the game stands still.
class BuildingPace {
public:
    // Counts one piece of work. True when the next one must wait for the next frame.
    static bool FillsFrame();
};

} // namespace Zephrun
