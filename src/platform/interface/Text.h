#pragma once

#include "platform/drawing/fonts/TextLayout.h"
#include "platform/interface/Graphic.h"
#include "platform/interface/Placement.h"

namespace platform {

// Draws a string in its object's rectangle.
class Text : public Graphic {
    REFLECTED
public:
    std::string text;
    float size = 32;
    float minSize = 0; // if above 0, the text shrinks down to this size until it fits the rectangle
    bool bold = false;
    Color outline{0, 0, 0, 0}; // no outline at alpha 0
    float outlineWidth = 0;    // outside the glyphs; 0 derives it from `size`
    Alignment align;
    bool wrap = true;    // wraps lines that are too long
    bool colors = false; // parses <color=#RRGGBB>, <color=name> and </color>

    // Returns the height of all lines at the rectangle's current width.
    float Height();
    // Returns the width of the longest line.
    float Width();
    // Returns the x position before this character, from the rectangle's left edge. For a text of one line.
    float CaretPosition(std::size_t character);

    const InterfaceQuads& Quads(const glm::vec2& size, float pixelsPerUnit, bool& hasChanged) override;
    Color Tint() const override { return Color().WithAlpha(color.A); }

private:
    void LayOut(const glm::vec2& area);

    TextLayout m_layout;
};

} // namespace platform
