#pragma once

#include "core/Platform.h"
#include "shell/CharacterDefines.h"

namespace Zephrun {

// Tells bindings whether the player owns a character.
class CharacterOwnershipHelper : public Component {
    REFLECTED
public:
    bool IsCharacterOwned() const;
    bool IsCharacterNotOwned() const { return !IsCharacterOwned(); }

private:
    CharacterDefines::Type m_character = CharacterDefines::Type::None;
};

} // namespace Zephrun
