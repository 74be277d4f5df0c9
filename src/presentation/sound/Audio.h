#pragma once

namespace Zephrun {

// Will play the sounds of a run.
class Audio {
public:
    static void RingCollected() {}
};

} // namespace Zephrun
