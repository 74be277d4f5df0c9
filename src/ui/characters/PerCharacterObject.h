#pragma once

#include "ui/characters/BoundPropertyModifier.h"

namespace Zephrun {

// Activates the current character's objects and deactivates those of the others. Characters may share one.
class PerCharacterObject : public BoundPropertyModifier {
    REFLECTED
public:
    struct CharacterChildObjects {
        REFLECTED_RECORD
        CharacterDefines::Type m_character = CharacterDefines::Type::None; // only a label
        std::vector<Ref<Object>> m_children;
    };

    using BoundPropertyModifier::OnCharacterChange;
    void OnCharacterChange(CharacterDefines::Type character) override;

private:
    // Indexed by type. A missing entry is logged as an error.
    std::vector<CharacterChildObjects> m_characterChildObjects{CharacterDefines::TypeCount};
};

} // namespace Zephrun
