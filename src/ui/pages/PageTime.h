#pragma once

#include "core/Platform.h"

namespace platform {
struct PointerEvent;
}

namespace Zephrun {

// The time for whatever keeps the player from moving on: counting numbers, filling bars, waits before a
// button appears. On a page with this component, a tap that presses no button lets it run so fast that all of
// that ends at once, and still in its order. The next page or dialog starts at the normal speed again.
class PageTime : public Component {
    REFLECTED
public:
    // Since the last frame, also while the game is paused.
    static float Delta();
    // How much faster than the clock the time runs. For animators, which have their own time.
    static float Speed();
    static Routine Wait(float seconds);

    void OnPointerClick(const platform::PointerEvent& event);
};

} // namespace Zephrun
