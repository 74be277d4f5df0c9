#pragma once

#include "shell/CharacterDefines.h"

namespace Zephrun {

// The character that the team builder and the character dialog show in detail.
// PENDING: CharacterSelectedInfo. Placeholder: the selection is always the first character.
class CharacterSelectedInfo {
public:
    static CharacterDefines::Type Type() { return CharacterDefines::Type::Velko; }
    // Ignored while the dialog "character_select_info" is open.
    static void SelectedCharacter(CharacterDefines::Type /*character*/) {}
};

} // namespace Zephrun
