#pragma once

#include "shell/CharacterDefines.h"

namespace Zephrun {

// Loads the team's characters for a run.
// PENDING: CharacterLoader. Placeholder: it loads nothing and reports an empty team of size 1.
class CharacterLoader {
public:
    // The character in a team slot for the next run.
    static CharacterDefines::Type PendingCharacter(int /*slot*/) { return CharacterDefines::Type::None; }
    static int PendingTeamSize() { return 1; }
    // Gives a profile without a team its first runner.
    static void SetupDefault() {}
    // Makes the next run use the player's own team instead of an event's team.
    static void SetRegularCharacterLineUp() {}
};

} // namespace Zephrun
