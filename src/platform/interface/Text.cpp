#include "platform/interface/Text.h"

#include "platform/interface/Rectangle.h"
#include "platform/objects/Object.h"

namespace platform {

DESCRIBE(Text, Graphic, text, size, minSize, bold, outline, outlineWidth, align, wrap, colors)

float Text::Height() {
    LayOut(Get<Rectangle>()->Size());
    return m_layout.Size().y;
}

float Text::Width() {
    LayOut(Get<Rectangle>()->Size());
    return m_layout.Size().x;
}

float Text::CaretPosition(std::size_t character) {
    LayOut(Get<Rectangle>()->Size());
    return m_layout.CaretPosition(character);
}

const InterfaceQuads& Text::Quads(const glm::vec2& area, float pixelsPerUnit, bool& hasChanged) {
    LayOut(area);
    hasChanged |= !m_layout.HasQuads(pixelsPerUnit);
    return m_layout.Quads(pixelsPerUnit);
}

void Text::LayOut(const glm::vec2& area) {
    // Half of a stroke that is a sixth of the font size wide.
    const float defaultWidth = size / 12;
    m_layout.Set(text,
                 {.Size = size,
                  .MinSize = minSize,
                  .IsBold = bold,
                  .Tint = color.WithAlpha(1),
                  .Outline = outline.A > 0 ? (outlineWidth > 0 ? outlineWidth : defaultWidth) : 0,
                  .OutlineTint = outline,
                  .Alignment = align.Point,
                  .IsWrapped = wrap,
                  .HasColors = colors},
                 area);
}

} // namespace platform
