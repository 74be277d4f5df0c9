#pragma once

namespace Zephrun {

// Plays the sound of collected rings.
// PENDING: Audio. Placeholder: it plays nothing.
class Audio {
public:
    static void RingCollected() {}
};

} // namespace Zephrun
