#pragma once

#include "platform/window/Touches.h"

namespace platform {

// What the player does with the screen.
class Input {
public:
    // The fingers on the screen, in the order in which they came down. One that was lifted is listed once
    // more.
    static std::span<const Touch> Touches();

    // Where the window, or a test, tells between two frames what happened. The next frame sees it.
    static platform::Touches& Device();
};

} // namespace platform
