#pragma once

#include "platform/input/Key.h"
#include "platform/text/DateTime.h"
#include "platform/window/Touches.h"

#include <optional>

#include <glm/vec3.hpp>

namespace platform {

// A turn of the mouse wheel. Positive notches scroll up and to the right.
struct WheelTurn {
    glm::vec2 Position{0}; // of the mouse, in pixels
    glm::vec2 Notches{0};
};

// Gives game code the touches, the key and the tilt of the current frame.
class Input {
public:
    // Returns the touches in the order in which they began. A lifted finger is listed for one more frame.
    static std::span<const Touch> Touches();

    // The window or a test reports touch events here, between frames. The next frame sees them.
    static platform::Touches& Device();

    // Returns the key press that belongs to this frame. Presses that arrive together are delivered in order,
    // two frames apart, so that a physics step can act on each before the next one replaces its request.
    static std::optional<Key> CurrentKey();
    // The window or a test reports a key press here, between frames.
    static void PressKey(Key key);

    // Returns the turn of the wheel in this frame.
    static std::optional<WheelTurn> CurrentWheelTurn();
    // The window or a test reports a turn here, between frames.
    static void TurnWheel(const WheelTurn& turn);

    // The machine's uptime when the player last touched the screen or pressed a key.
    static TimeSpan LastUse();

    // Gravity in the device's axes, in g: x points to the right edge of the screen, and y to its top.
    // Without an accelerometer, the held arrow keys and the first finger's drag to the side tilt the device.
    static glm::vec3 Acceleration();
    // The window or a test reports the held arrow keys here: left (-1), none (0) or right (1).
    static void SetTilt(int direction);
    // A desktop has neither an accelerometer nor a gyroscope.
    static bool HasAccelerometer() { return false; }
    static bool HasGyroscope() { return false; }
    static bool IsGyroscopeEnabled() { return false; }
    static void SetGyroscopeEnabled(bool /*enabled*/) {}
};

} // namespace platform
