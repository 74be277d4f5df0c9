#pragma once

#include "platform/input/Keystroke.h"

#include <optional>
#include <vector>

#include <glm/vec2.hpp>

namespace platform {

// Passes the player's typing from the window to the text field that has the focus. Meanwhile Input reports no
// keys, so typing does not steer the game.
class Typing {
public:
    // The field's caret in pixels, next to which an input method shows its window. Nothing without a focus.
    static std::optional<glm::vec2> CaretPosition();
    // Only InputField calls this.
    static void SetCaretPosition(std::optional<glm::vec2> position);

    // The window or a test reports a keystroke here, between frames.
    static void Press(Keystroke keystroke);
    // Returns the keystrokes since the last call.
    static std::vector<Keystroke> TakeKeystrokes();
};

} // namespace platform
