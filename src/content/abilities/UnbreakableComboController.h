#pragma once

#include "shell/CharacterDefines.h"

namespace Zephrun {

// Knows the characters whose combo survives a hit.
// PENDING: UnbreakableComboController. Placeholder: no character has the ability.
class UnbreakableComboController {
public:
    static bool CharacterHasUnbreakableCombo(CharacterDefines::Type /*character*/) { return false; }
};

} // namespace Zephrun
