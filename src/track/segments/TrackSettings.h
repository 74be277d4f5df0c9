#pragma once

namespace Zephrun {

class TrackSettings {
public:
    // Of the grid on which the track is designed.
    static constexpr float GridSize = 1.5f;
};

} // namespace Zephrun
