#pragma once

#include "platform/objects/Engine.h"

namespace Zephrun {

// The menu page on which the player builds the team.
// PENDING: CharacterSelectPage. Placeholder: it only remembers the slot that the page opens on.
class CharacterSelectPage {
public:
    enum class SelectMode : int32_t { CharacterLeft = 0, CharacterCentre = 1, CharacterRight = 2 };

    static SelectMode ScreenSelectMode() { return platform::Engine::State<SelectionState>().Mode; }
    static void SetScreenSelectMode(SelectMode mode) {
        platform::Engine::State<SelectionState>().Mode = mode;
    }

private:
    struct SelectionState {
        SelectMode Mode = SelectMode::CharacterCentre;
    };
};

} // namespace Zephrun
