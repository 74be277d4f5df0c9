#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/drawing/InterfaceList.h"
#include "platform/drawing/fonts/Font.h"

namespace platform {

// All lengths are in units of the interface.
struct TextStyle {
    float Size = 32;
    bool IsBold = false;
    Color Tint;
    float Outline = 0; // how far it reaches beyond the letters; drawn under all of them
    Color OutlineTint{0, 0, 0};
    glm::vec2 Alignment{0.5f}; // 0, 0: the area's bottom left corner; 1, 1: its top right one
    bool IsWrapped = true;
    float LineSpacing = 1;
    bool HasColors = false; // reads <color=#RRGGBB> and </color>

    bool operator==(const TextStyle&) const = default;
};

// The lines of one text in its area. Works only when something changed.
class TextLayout {
public:
    // Tells whether anything changed.
    bool Set(std::string_view text, const TextStyle& style, glm::vec2 area);

    glm::vec2 Size() const { return m_size; } // of the text, which may be larger than the area
    int Lines() const { return static_cast<int>(m_lines.size()); }

    // To be drawn from the area's bottom left corner.
    const InterfaceQuads& Quads(float pixelsPerUnit);

private:
    struct Letter {
        char32_t Character;
        float Start; // from the beginning of the text, as if it were one line
        float End;
        Color Tint;
    };
    struct Line {
        size_t First, End;
        float Width;
    };

    void ReadLetters();
    bool ReadTag(size_t& position);
    void BreakLines();
    void AddLine(size_t first, size_t end);
    void AddQuads(float outline);
    void AddQuad(const Font::Glyph& drawn, glm::vec2 pen, float stretch, const Color& tint);

    std::string m_text;
    TextStyle m_style;
    glm::vec2 m_area{0};
    std::vector<Color> m_colors; // of the tags that are open
    std::vector<Letter> m_letters;
    std::vector<Line> m_lines;
    glm::vec2 m_size{0};
    InterfaceQuads m_quads;
    float m_pixelsPerUnit = 0; // of the pieces; 0: outdated
};

} // namespace platform
