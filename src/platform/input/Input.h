#pragma once

#include "platform/window/Touches.h"

namespace platform {

// Gives game code the touch input of the current frame.
class Input {
public:
    // Returns the touches in the order in which they began. A lifted finger is listed for one more frame.
    static std::span<const Touch> Touches();

    // The window or a test reports touch events here, between frames. The next frame sees them.
    static platform::Touches& Device();
};

} // namespace platform
