/*
 * Computes a rectangle's anchors, pivot, position, size, rotation and scale for a character and
 * applies them in one go. It starts from m_defaultValues each time and not from the current
 * placement, so repeated changes do not add up.
 */
#include "ui/characters/BoundImageOffsets.h"

#include "platform/interface/Rectangle.h"
#include "platform/maths/Rotations.h"
#include "platform/objects/Object.h"

namespace Zephrun {

DESCRIBE_RECORD(BoundImageOffsets::PropertyOffset, m_character, m_xPosition, m_yPosition, m_rotation,
                m_xScale, m_yScale, m_xAnchorMin, m_xAnchorMax, m_yAnchorMin, m_yAnchorMax, m_xPivot,
                m_yPivot, m_width, m_height)
DESCRIBE(BoundImageOffsets, BoundPropertyModifier, m_defaultValues, m_offsets)

void BoundImageOffsets::OnCharacterChange(CharacterDefines::Type character) {
    auto* rectangle = Get<Rectangle>();
    if (!rectangle) return;
    using Entry = PropertyOffset;
    const Entry* offset = EntryFor(m_offsets, character);
    const auto sum = [&](float Entry::*value) {
        // Scales are added too, not multiplied: a default of 1 and an offset of 0.2 give 1.2. A
        // character without an entry gets the plain defaults.
        return m_defaultValues.*value + (offset ? offset->*value : 0);
    };
    rectangle->SetRect({.AnchorMin = {sum(&Entry::m_xAnchorMin), sum(&Entry::m_yAnchorMin)},
                        .AnchorMax = {sum(&Entry::m_xAnchorMax), sum(&Entry::m_yAnchorMax)},
                        .Pivot = {sum(&Entry::m_xPivot), sum(&Entry::m_yPivot)},
                        .Position = {sum(&Entry::m_xPosition), sum(&Entry::m_yPosition)},
                        .SizeOffset = {sum(&Entry::m_width), sum(&Entry::m_height)}});
    // Only the rotation about z is replaced; the angles about x and y are read back and kept.
    const glm::vec3 angles = ToEuler(Owner().LocalRotation());
    Owner().SetLocalRotation(FromEuler({angles.x, angles.y, sum(&Entry::m_rotation)}));
    Owner().SetLocalScale({sum(&Entry::m_xScale), sum(&Entry::m_yScale), 1});
}

} // namespace Zephrun
