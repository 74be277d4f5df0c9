#pragma once

#include "core/Platform.h"
#include "shell/CharacterDefines.h"

namespace Zephrun {

// Has objects for every character, and shows only those of the current one. In a layout file, set
// m_character or bind Character.
class CharacterSpecificContent : public Component {
    REFLECTED
public:
    void SetCharacter(CharacterDefines::Type type);
    CharacterDefines::Type GetCharacter() const { return m_character; }
    // Returns null for None and for a character without content.
    Object* GetCharacterContent() const;
    virtual void RefreshContent();
    // Shows or hides the overlay of a locked character.
    void Lock(bool locked);

private:
    std::vector<Ref<Object>> m_characterContent; // indexed by CharacterDefines::Type
    Ref<Object> m_characterContentLocked;
    // Further objects, any number for each character. They are ignored unless the lists are equally long.
    std::vector<CharacterDefines::Type> m_extraContentTypes;
    std::vector<Ref<Object>> m_extraContentObjects;
    CharacterDefines::Type m_character = CharacterDefines::Type::None;
};

} // namespace Zephrun
