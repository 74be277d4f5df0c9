/*
 * Keeps a set of objects in step with one character. SetCharacter stores the type and
 * RefreshContent applies it, first to the list indexed by type and then to the list of further
 * objects.
 */
#include "screens/team/CharacterSpecificContent.h"

#include "platform/objects/Object.h"

namespace Zephrun {

DESCRIBE(CharacterSpecificContent, Component, SetCharacter, GetCharacter, RefreshContent, Lock,
         m_characterContent, m_characterContentLocked, m_extraContentTypes, m_extraContentObjects,
         m_character)

void CharacterSpecificContent::SetCharacter(CharacterDefines::Type type) {
    m_character = type;
    RefreshContent();
}

Object* CharacterSpecificContent::GetCharacterContent() const {
    const auto index = static_cast<std::size_t>(m_character);
    // None is tested by itself, so the result does not depend on whether its value would fall
    // inside the list.
    if (m_character == CharacterDefines::Type::None || index >= m_characterContent.size()) return nullptr;
    return m_characterContent[index].Get();
}

void CharacterSpecificContent::RefreshContent() {
    for (std::size_t i = 0; i < m_characterContent.size(); ++i) {
        if (m_characterContent[i])
            m_characterContent[i]->SetActive(i == static_cast<std::size_t>(m_character));
    }
    // Types and objects are paired by position, so a type listed twice shows two objects. If the
    // lengths differ, the further objects keep their state, though the main content has already
    // been switched.
    if (m_extraContentTypes.size() != m_extraContentObjects.size()) return;
    for (std::size_t i = 0; i < m_extraContentObjects.size(); ++i) {
        if (m_extraContentObjects[i])
            m_extraContentObjects[i]->SetActive(m_extraContentTypes[i] == m_character);
    }
}

void CharacterSpecificContent::Lock(bool locked) {
    if (m_characterContentLocked) m_characterContentLocked->SetActive(locked);
}

} // namespace Zephrun
