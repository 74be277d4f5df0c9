#include "ui/characters/PerCharacterObject.h"

#include "core/log/PQOutput.h"
#include "platform/objects/Object.h"
#include "platform/text/Format.h"

namespace Zephrun {

DESCRIBE_RECORD(PerCharacterObject::CharacterChildObjects, m_character, m_children)
DESCRIBE(PerCharacterObject, BoundPropertyModifier, m_characterChildObjects)

namespace {

void SetChildrenActive(const PerCharacterObject::CharacterChildObjects& entry, bool active) {
    for (const Ref<Object>& child : entry.m_children) {
        if (child) child->SetActive(active);
    }
}

} // namespace

void PerCharacterObject::OnCharacterChange(CharacterDefines::Type character) {
    for (const CharacterChildObjects& entry : m_characterChildObjects) SetChildrenActive(entry, false);
    if (m_characterChildObjects.size() < CharacterDefines::TypeCount) {
        PQOutput::LogError(
            Format("PerCharacterObject: {0}, has a null \"m_characterChildObjects entry\" for {1}",
                   Owner().Name(), EnumName(character)));
    }
    if (const auto* entry = EntryFor(m_characterChildObjects, character)) SetChildrenActive(*entry, true);
}

} // namespace Zephrun
