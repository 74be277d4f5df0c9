#pragma once

#include "shell/CharacterDefines.h"

namespace Zephrun {

// Will load the team for a run.
class CharacterLoader {
public:
    // Of the next run, by team slot.
    static CharacterDefines::Type PendingCharacter(int /*slot*/) { return CharacterDefines::Type::None; }
};

} // namespace Zephrun
