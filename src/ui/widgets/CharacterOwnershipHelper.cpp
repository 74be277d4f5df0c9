/*
 * Reports a character as not owned if none is chosen or CharacterUnLocks has no instance, and
 * otherwise asks CharacterUnLocks.
 */
#include "ui/widgets/CharacterOwnershipHelper.h"

#include "profile/characters/CharacterUnLocks.h"

namespace Zephrun {

DESCRIBE(CharacterOwnershipHelper, Component, IsCharacterOwned, IsCharacterNotOwned, m_character)

bool CharacterOwnershipHelper::IsCharacterOwned() const {
    return m_character != CharacterDefines::Type::None && CharacterUnLocks::NotNull() &&
           CharacterUnLocks::GetIsUnlocked(m_character);
}

} // namespace Zephrun
