#pragma once

namespace Zephrun {

// Constants of the track's design.
class TrackSettings {
public:
    // The cell size of the grid on which the track is designed.
    static constexpr float GridSize = 1.5f;
};

} // namespace Zephrun
