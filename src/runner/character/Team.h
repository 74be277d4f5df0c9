#pragma once

#include "shell/CharacterDefines.h"

namespace Zephrun {

// Will hold the three characters of a run. So far nobody runs.
class Team {
public:
    static const Team* Instance() { return nullptr; }
    static const void* RunningCharacter() { return nullptr; }
    CharacterDefines::Type CurrentCharacterType() const { return CharacterDefines::Type::None; }
};

} // namespace Zephrun
