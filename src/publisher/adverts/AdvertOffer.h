#pragma once

#include <optional>

namespace Zephrun {

// Decides what a page shows where the player can watch a rewarded advert. The next advert may take minutes,
// so the page only announces it for a few seconds.
class AdvertOffer {
public:
    enum class State { Ready, Waiting, Offline, Unavailable };

    // Call this in each frame, because the wait begins with the first call without an advert.
    State Update(bool isReady);

private:
    std::optional<double> m_waitStart; // in real time
};

} // namespace Zephrun
