#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/drawing/InterfaceList.h"
#include "platform/drawing/fonts/Font.h"

namespace platform {

// The font, colours and alignment of a text. All lengths are in interface units.
struct TextStyle {
    float Size = 32;
    // If above 0, the text shrinks down to this size until it fits the area. A line that cannot be wrapped
    // and is still too long then ends with an ellipsis, unless it is a number.
    float MinSize = 0;
    bool IsBold = false;
    Color Tint;
    float Outline = 0; // width outside the glyphs; drawn behind all of them
    Color OutlineTint{0, 0, 0};
    glm::vec2 Alignment{0.5f}; // 0, 0 is the area's bottom left corner, 1, 1 its top right
    bool IsWrapped = true;
    float LineSpacing = 1;
    bool HasColors = false; // parses <color=#RRGGBB>, <color=name> and </color>

    bool operator==(const TextStyle&) const = default;
};

// Breaks a text into lines within an area and builds its quads. Results are cached until an input changes.
class TextLayout {
public:
    // Returns true if anything changed.
    bool Set(std::string_view text, const TextStyle& style, glm::vec2 area);

    glm::vec2 Size() const { return m_size; } // the text's size; may exceed the area
    // The x position before this letter of a text that has a single line.
    float CaretPosition(size_t letter) const;
    int Lines() const { return static_cast<int>(m_lines.size()); }

    // The quads are relative to the area's bottom left corner.
    const InterfaceQuads& Quads(float pixelsPerUnit);
    // True if Quads() would return the same quads as last time.
    bool HasQuads(float pixelsPerUnit) const;

private:
    struct Letter {
        char32_t Character;
        float Start; // x position if the whole text were one line
        float End;
        Color Tint;
    };
    struct Line {
        size_t First, End;
        float Start; // x position if the whole text were one line
        float Width;
    };

    Font& CurrentFont() const;
    bool Fits() const;
    void ReadLetters();
    bool ReadTag(size_t& position);
    bool EndsParagraph(size_t end) const;
    size_t EndOfFullLine(size_t first) const;
    int FullLinesFrom(size_t first) const;
    size_t EndOfLine(size_t first) const;
    void BreakLines();
    void AddLine(size_t first, size_t end);
    bool IsNumber(const Line& line) const;
    void ShortenLines();
    void AddQuads(float outline);
    void AddQuad(const Font::Glyph& glyph, glm::vec2 pen, float stretch, const Color& tint);

    std::string m_text;
    TextStyle m_style;
    glm::vec2 m_area{0};
    float m_fontSize = 0;        // after shrinking
    std::vector<Color> m_colors; // stack of open colour tags
    std::vector<Letter> m_letters;
    std::vector<Line> m_lines;
    glm::vec2 m_size{0};
    InterfaceQuads m_quads;
    float m_pixelsPerUnit = 0; // the scale of `m_quads`; 0 if they are out of date
};

} // namespace platform
