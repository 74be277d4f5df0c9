#pragma once

#include "runner/character/Team.h"

namespace Zephrun {

// Returns the running character if it is of this type, else null.
inline Character* RunnerOfType(CharacterDefines::Type type) {
    const Team* team = Team::Instance();
    return team && team->CurrentCharacterType() == type ? team->CurrentCharacter() : nullptr;
}

// The same for an ability that is part of a character. Only the running character's own component acts.
inline Character* RunnerWithAbility(const Component& ability, CharacterDefines::Type type) {
    Character* runner = RunnerOfType(type);
    return runner == ability.Owner().GetInAncestors<Character>() ? runner : nullptr;
}

} // namespace Zephrun
