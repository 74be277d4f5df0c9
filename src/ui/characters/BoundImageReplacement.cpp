/*
 * Switches an image between its bound picture and a replacement for the character, by turning the
 * property binding off and on. The base class calls OnCharacterChange, which makes the choice.
 */
#include "ui/characters/BoundImageReplacement.h"

#include "platform/interface/Image.h"
#include "platform/objects/Object.h"
#include "ui/binding/PropertyBinding.h"

namespace Zephrun {

DESCRIBE_RECORD(BoundImageReplacement::ImageReplacement, m_character, m_sprite)
DESCRIBE(BoundImageReplacement, BoundPropertyModifier, m_replacements, m_propertyBinding, m_image)

void BoundImageReplacement::OnCreate() {
    BoundPropertyModifier::OnCreate();
    if (!m_propertyBinding) m_propertyBinding = Get<PropertyBinding>();
    if (!m_image) m_image = Get<Image>();
    EnableBinding(true);
}

void BoundImageReplacement::OnEnable() {
    // This must come before the base call, which may select a replacement and turn the binding off
    // again.
    EnableBinding(true);
    BoundPropertyModifier::OnEnable();
}

void BoundImageReplacement::EnableBinding(bool enabled) const {
    if (m_propertyBinding) m_propertyBinding->SetEnabled(enabled);
}

void BoundImageReplacement::OnCharacterChange(CharacterDefines::Type character) {
    const ImageReplacement* replacement = EntryFor(m_replacements, character);
    const bool isReplaced = replacement && replacement->m_sprite && m_image;
    // The binding is off before the replacement is set, so it cannot write over it. Otherwise
    // UpdateTarget brings the bound picture back at once.
    EnableBinding(!isReplaced);
    if (isReplaced)
        m_image->sprite = replacement->m_sprite;
    else if (m_propertyBinding)
        m_propertyBinding->UpdateTarget();
}

} // namespace Zephrun
