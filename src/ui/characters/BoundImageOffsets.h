#pragma once

#include "ui/characters/BoundPropertyModifier.h"

namespace Zephrun {

// Places its rectangle for each character: every value is the default plus the character's offset.
class BoundImageOffsets : public BoundPropertyModifier {
    REFLECTED
public:
    struct PropertyOffset {
        REFLECTED_RECORD
        CharacterDefines::Type m_character = CharacterDefines::Type::None; // only a label
        float m_xPosition = 0;
        float m_yPosition = 0;
        float m_rotation = 0; // degrees
        float m_xScale = 0;
        float m_yScale = 0;
        float m_xAnchorMin = 0;
        float m_xAnchorMax = 0;
        float m_yAnchorMin = 0;
        float m_yAnchorMax = 0;
        float m_xPivot = 0;
        float m_yPivot = 0;
        float m_width = 0;
        float m_height = 0;
    };

    using BoundPropertyModifier::OnCharacterChange;
    void OnCharacterChange(CharacterDefines::Type character) override;

private:
    PropertyOffset m_defaultValues;
    std::vector<PropertyOffset> m_offsets{CharacterDefines::TypeCount}; // indexed by type
};

} // namespace Zephrun
