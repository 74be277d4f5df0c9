#pragma once

#include <string>

namespace platform {

// One step of typing into a text field.
struct Keystroke {
    enum class Action {
        Insert,  // `Text` at the caret
        Compose, // an input method shows `Text` at the caret until the player has chosen the characters
        DeleteBefore,
        DeleteAfter,
        MoveLeft,
        MoveRight,
        MoveToStart,
        MoveToEnd,
        Submit,
        Cancel // the back key
    };

    Action What = Action::Insert;
    std::string Text = {};
};

} // namespace platform
