/*
 * Finds the character that applies to this object and passes it to the subclass through
 * OnCharacterChange(character). Information about a character found above the object takes
 * priority; otherwise the team's slot m_slot decides.
 */
#include "ui/characters/BoundPropertyModifier.h"

#include "platform/objects/Object.h"
#include "runner/character/TeamSwapCharacterInformation.h"
#include "screens/team/CharacterSlotSpecificContent.h"
#include "screens/team/TeamSwapInformation.h"

namespace Zephrun {

DESCRIBE(BoundPropertyModifier, Component, Slot, (OnCharacterChange),
         (OnCharacterChange, CharacterDefines::Type), m_slot)

namespace {

CharacterDefines::Type CharacterInViewSlot(const TeamSwapInformation& team, int32_t slot) {
    switch (slot) {
    case 0:
        return team.Slot0_Character();
    case 1:
        return team.Slot1_Character();
    case 2:
        return team.Slot2_Character();
    default:
        // A slot outside 0 to 2 stands for the selected character.
        return team.Selected_Character();
    }
}

} // namespace

void BoundPropertyModifier::OnCreate() {
    m_characterInfo = Owner().GetInAncestors<TeamSwapCharacterInformation>();
    UpdateLane();
}

void BoundPropertyModifier::OnEnable() {
    if (m_characterInfo)
        OnCharacterChange(m_characterInfo->m_character);
    else
        OnCharacterChange();
}

void BoundPropertyModifier::UpdateLane() {
    // Without such an ancestor, m_slot keeps the value it already has.
    if (const auto* content = Owner().GetInAncestors<CharacterSlotSpecificContent>())
        m_slot = content->Slot();
}

void BoundPropertyModifier::OnCharacterChange() {
    // The slot is read again on each change, before it is used to choose the character. With
    // neither source above the object, the subclass is not called.
    UpdateLane();
    if (m_characterInfo)
        OnCharacterChange(m_characterInfo->m_character);
    else if (const auto* team = Owner().GetInAncestors<TeamSwapInformation>())
        OnCharacterChange(CharacterInViewSlot(*team, m_slot));
}

} // namespace Zephrun
