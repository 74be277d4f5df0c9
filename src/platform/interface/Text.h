#pragma once

#include "platform/drawing/fonts/TextLayout.h"
#include "platform/interface/Graphic.h"
#include "platform/interface/Placement.h"

namespace platform {

// A text in its object's rectangle.
class Text : public Graphic {
    REFLECTED
public:
    std::string text;
    float size = 32;
    bool bold = false;
    Color outline{0, 0, 0, 0}; // without opacity there is none
    float outlineWidth = 0;    // how far it reaches beyond the letters; 0: as far as suits the size
    Alignment align;
    bool wrap = true;    // a line that is too long goes on below
    bool colors = false; // obeys <color=#RRGGBB> and </color>

    // The height of all lines in the rectangle as it is now.
    float Height();

    const InterfaceQuads& Quads(const glm::vec2& size, float pixelsPerUnit, bool& hasChanged) override;
    Color Tint() const override { return Color().WithAlpha(color.A); }

private:
    bool LayOut(const glm::vec2& area);

    TextLayout m_layout;
};

} // namespace platform
