#include "ui/widgets/CharacterOwnershipHelper.h"

#include "profile/characters/CharacterUnLocks.h"

namespace Zephrun {

DESCRIBE(CharacterOwnershipHelper, Component, IsCharacterOwned, IsCharacterNotOwned, m_character)

bool CharacterOwnershipHelper::IsCharacterOwned() const {
    CharacterUnLocks* unlocks = CharacterUnLocks::Instance();
    return m_character != CharacterDefines::Type::None && unlocks && unlocks->GetIsUnlocked(m_character);
}

} // namespace Zephrun
