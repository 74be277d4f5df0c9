#pragma once

#include "shell/CharacterDefines.h"

namespace Zephrun {

// Will load the team for a run.
class CharacterLoader {
public:
    // Of the next run, by team slot.
    static CharacterDefines::Type PendingCharacter(int /*slot*/) { return CharacterDefines::Type::None; }
    static int PendingTeamSize() { return 1; }
    // Will give a profile without a team its first runner.
    static void SetupDefault() {}
    // The next run is with the player's own team, not with that of an event.
    static void SetRegularCharacterLineUp() {}
};

} // namespace Zephrun
