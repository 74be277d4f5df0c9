#pragma once

#include "platform/objects/Engine.h"

namespace Zephrun {

// Will be the page on which the player builds his team. So far there is only the slot that it opens on.
class CharacterSelectPage {
public:
    enum class SelectMode : int32_t { CharacterLeft = 0, CharacterCentre = 1, CharacterRight = 2 };

    static SelectMode ScreenSelectMode() { return platform::Engine::State<Choice>().Mode; }
    static void SetScreenSelectMode(SelectMode mode) { platform::Engine::State<Choice>().Mode = mode; }

private:
    struct Choice {
        SelectMode Mode = SelectMode::CharacterCentre;
    };
};

} // namespace Zephrun
