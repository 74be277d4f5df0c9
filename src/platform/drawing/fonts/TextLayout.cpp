#include "platform/drawing/fonts/TextLayout.h"

#include "platform/drawing/fonts/Font.h"
#include "platform/text/Unicode.h"

namespace platform {
namespace {

// Fractions of the font size. The line height suits Chinese body text. The baseline is placed so that
// ideographs, capitals and digits are centred in the line.
constexpr float LineHeight = 1.4f;
constexpr float MiddleOfLetters = 0.375f;

bool IsIdeograph(char32_t character) { return character >= 0x2E80; }

// Closing punctuation must not begin a line.
bool IsClosingMark(char32_t character) {
    return std::u32string_view(U"，。、！？；：）》〉」』】〕”’…—·％～,.!?;:)]}%").find(character) !=
           std::u32string_view::npos;
}

// Opening punctuation must not end a line.
bool IsOpeningMark(char32_t character) {
    return std::u32string_view(U"（《〈「『【〔“‘([{¥￥$#").find(character) != std::u32string_view::npos;
}

bool IsPause(char32_t character) {
    return std::u32string_view(U"，。、！？；：").find(character) != std::u32string_view::npos;
}

bool CanBreakBetween(char32_t before, char32_t after) {
    if (after == ' ' || IsClosingMark(after) || IsOpeningMark(before)) return false;
    return before == ' ' || before == '-' || IsIdeograph(before) || IsIdeograph(after);
}

} // namespace

Font& TextLayout::CurrentFont() const { return m_style.IsBold ? Font::Bold() : Font::Regular(); }

bool TextLayout::Set(std::string_view text, const TextStyle& style, glm::vec2 area) {
    if (text == m_text && style == m_style && area == m_area) return false;
    m_text = text;
    m_style = style;
    m_area = area;
    m_pixelsPerUnit = 0;
    // Whole steps keep the number of glyph sizes in the atlas small.
    for (m_fontSize = style.Size;; --m_fontSize) {
        ReadLetters();
        BreakLines();
        if (style.MinSize <= 0 || !(m_fontSize - 1 >= style.MinSize) || Fits()) break;
    }
    if (style.MinSize > 0 && !style.IsWrapped) ShortenLines();
    return true;
}

// The empty space above the first line and below the last one may lie outside the area.
bool TextLayout::Fits() const {
    const float leading = (LineHeight * m_style.LineSpacing - 1) * m_fontSize;
    return m_size.x <= m_area.x + 0.01f && m_size.y - leading <= m_area.y + 0.01f;
}

void TextLayout::ReadLetters() {
    Font& font = CurrentFont();
    m_letters.clear();
    m_colors.assign(1, m_style.Tint);
    float pen = 0;
    for (size_t position = 0; position < m_text.size();) {
        if (m_style.HasColors && m_text[position] == '<' && ReadTag(position)) continue;
        const char32_t character = NextCodePoint(m_text, position);
        if (character < ' ' && character != '\n') continue;
        const float start = pen;
        if (character != '\n') pen += font.Advance(character) * m_fontSize;
        m_letters.push_back({character, start, pen, m_colors.back()});
    }
}

bool TextLayout::ReadTag(size_t& position) {
    constexpr std::string_view opening = "<color=", closing = "</color>";
    const std::string_view rest = std::string_view(m_text).substr(position);
    if (rest.starts_with(closing)) {
        if (m_colors.size() > 1) m_colors.pop_back();
        position += closing.size();
        return true;
    }
    const size_t end = rest.find('>');
    if (!rest.starts_with(opening) || end == rest.npos) return false;
    Color color;
    if (!FromText(rest.substr(opening.size(), end - opening.size()), color)) return false;
    m_colors.push_back(color);
    position += end + 1;
    return true;
}

bool TextLayout::EndsParagraph(size_t end) const {
    return end == m_letters.size() || m_letters[end].Character == '\n';
}

// Returns the end of the line that begins at `first` and holds as much as fits.
size_t TextLayout::EndOfFullLine(size_t first) const {
    size_t lastBreak = first; // the last position at which this line can break
    size_t i = first;
    for (; !EndsParagraph(i); ++i) {
        const Letter& letter = m_letters[i];
        if (i > first && CanBreakBetween(m_letters[i - 1].Character, letter.Character)) lastBreak = i;
        const bool isTooLong = letter.End - m_letters[first].Start > m_area.x + 0.01f;
        if (!m_style.IsWrapped || !isTooLong || letter.Character == ' ' || i == first) continue;
        return lastBreak > first ? lastBreak : i; // an overlong word is split
    }
    return i;
}

// Counts the full lines from this letter to the end of its paragraph, up to three.
int TextLayout::FullLinesFrom(size_t first) const {
    int lines = 0;
    for (; lines < 3 && !EndsParagraph(first); ++lines) first = EndOfFullLine(first);
    return lines;
}

// Chinese has no spaces, so a full line often ends within a word. If the paragraph needs no more lines for
// that, the line ends after its last punctuation mark instead, and no single letter is left for the last
// line. Only the last three lines of a paragraph are treated like this: a long text looks better with full
// lines. Indented paragraphs also keep full lines, because a short first line would look like a mistake.
size_t TextLayout::EndOfLine(size_t first) const {
    const size_t end = EndOfFullLine(first);
    const int linesLeft = FullLinesFrom(end);
    if (linesLeft == 0 || linesLeft > 2) return end;
    const size_t earliest = first + (end - first) / 4; // a very short line looks worse than a divided word
    const auto canEndAt = [&](size_t i) {
        return CanBreakBetween(m_letters[i - 1].Character, m_letters[i].Character) &&
               FullLinesFrom(i) == linesLeft;
    };
    size_t paragraph = first;
    while (paragraph > 0 && m_letters[paragraph - 1].Character != '\n') --paragraph;
    const bool isIndented = m_letters[paragraph].Character == U'\u00A0';
    size_t pause = end;
    while (pause > earliest && !IsPause(m_letters[pause - 1].Character)) --pause;
    if (pause > earliest && canEndAt(pause) && !isIndented) return pause;

    const bool leavesOneLetter =
        EndsParagraph(end + 1) || (IsClosingMark(m_letters[end + 1].Character) && EndsParagraph(end + 2));
    if (!leavesOneLetter) return end;
    size_t earlier = end - 1;
    while (earlier > earliest && !canEndAt(earlier)) --earlier;
    return earlier > earliest ? earlier : end;
}

void TextLayout::BreakLines() {
    m_lines.clear();
    m_size = {0, 0};
    for (size_t first = 0; !m_letters.empty() && first <= m_letters.size();) {
        const size_t end = EndOfLine(first);
        AddLine(first, end);
        first = EndsParagraph(end) ? end + 1 : end;
    }
    m_size.y = static_cast<float>(m_lines.size()) * LineHeight * m_style.LineSpacing * m_fontSize;
}

void TextLayout::AddLine(size_t first, size_t end) {
    size_t visibleEnd = end;
    while (visibleEnd > first && m_letters[visibleEnd - 1].Character == ' ') --visibleEnd;
    float start = 0, width = 0;
    if (visibleEnd > first) {
        const Letter &left = m_letters[first], &right = m_letters[visibleEnd - 1];
        start = left.Start;
        float stop = right.End;
        // One half of a full-width mark is empty, which would move a centred line to the side.
        if (m_style.Alignment.x == 0.5f) {
            if (IsOpeningMark(left.Character))
                start += CurrentFont().SideBearings(left.Character).x * m_fontSize;
            if (IsClosingMark(right.Character))
                stop -= CurrentFont().SideBearings(right.Character).y * m_fontSize;
        }
        width = stop - start;
    }
    m_lines.push_back({first, visibleEnd, start, width});
    m_size.x = std::max(m_size.x, width);
}

// A part of a number would be a wrong number.
bool TextLayout::IsNumber(const Line& line) const {
    constexpr std::u32string_view characters = U"0123456789,.:/+-x% ";
    return std::all_of(
        m_letters.begin() + line.First, m_letters.begin() + line.End,
        [&](const Letter& letter) { return characters.find(letter.Character) != characters.npos; });
}

// Ends each line that is still too long with an ellipsis.
void TextLayout::ShortenLines() {
    const float ellipsis = CurrentFont().Advance(U'…') * m_fontSize;
    m_size.x = 0;
    for (Line& line : m_lines) {
        if (line.Width > m_area.x + 0.01f && !IsNumber(line)) {
            const float room = m_area.x - ellipsis;
            while (line.End > line.First + 1 && m_letters[line.End - 1].Start - line.Start > room) --line.End;
            Letter& last = m_letters[line.End - 1];
            last.Character = U'…';
            last.End = last.Start + ellipsis;
            line.Width = last.End - line.Start;
        }
        m_size.x = std::max(m_size.x, line.Width);
    }
}

float TextLayout::CaretPosition(size_t letter) const {
    const float start = m_lines.empty() ? 0 : m_lines.front().Start;
    const float left = (m_area.x - m_size.x) * m_style.Alignment.x - start;
    return letter == 0 || m_letters.empty() ? left
                                            : left + m_letters[std::min(letter, m_letters.size()) - 1].End;
}

bool TextLayout::HasQuads(float pixelsPerUnit) const {
    return pixelsPerUnit == m_pixelsPerUnit && m_quads.Texture == Atlas::Get().CurrentTexture();
}

const InterfaceQuads& TextLayout::Quads(float pixelsPerUnit) {
    if (HasQuads(pixelsPerUnit)) return m_quads;
    m_pixelsPerUnit = pixelsPerUnit;
    m_quads.Vertices.clear();
    m_quads.Texture = Atlas::Get().CurrentTexture();

    if (m_style.Outline > 0) AddQuads(m_style.Outline * m_fontSize / m_style.Size);
    m_quads.OutlineVertices = m_quads.Vertices.size();
    AddQuads(0);
    return m_quads;
}

void TextLayout::AddQuads(float outline) {
    // Glyphs must fit into the atlas, so larger ones are rasterised at this size and scaled up.
    constexpr float largest = 320;
    Font& font = CurrentFont();
    const float wanted = m_fontSize * m_pixelsPerUnit;
    const float stretch = std::max(wanted / largest, 1.0f);
    const int size = std::max(static_cast<int>(std::lround(wanted / stretch)), 1);
    const float outlineInPixels = outline * m_pixelsPerUnit / stretch;

    const float lineHeight = LineHeight * m_style.LineSpacing * m_fontSize;
    const float top = m_area.y * m_style.Alignment.y + m_size.y * (1 - m_style.Alignment.y);
    float baseLine = top - lineHeight / 2 - MiddleOfLetters * m_fontSize;
    for (const Line& line : m_lines) {
        const float left = (m_area.x - line.Width) * m_style.Alignment.x - line.Start;
        for (size_t i = line.First; i < line.End; ++i) {
            const Letter& letter = m_letters[i];
            const Font::Glyph& glyph = font.Find(letter.Character, size, outlineInPixels);
            if (glyph.Size.x == 0) continue;
            const glm::vec2 pen = glm::round(glm::vec2(left + letter.Start, baseLine) * m_pixelsPerUnit);
            AddQuad(glyph, pen, stretch, outline > 0 ? m_style.OutlineTint : letter.Tint);
        }
        baseLine -= lineHeight;
    }
}

void TextLayout::AddQuad(const Font::Glyph& glyph, glm::vec2 pen, float stretch, const Color& tint) {
    const glm::vec2 low = (pen + glm::vec2(glyph.Corner) * stretch) / m_pixelsPerUnit;
    const glm::vec2 high = low + glm::vec2(glyph.Size) * stretch / m_pixelsPerUnit;
    const auto& [from, to, layer, generation] = glyph.Region;
    m_quads.Vertices.push_back({low, from, layer, tint});
    m_quads.Vertices.push_back({{low.x, high.y}, {from.x, to.y}, layer, tint});
    m_quads.Vertices.push_back({high, to, layer, tint});
    m_quads.Vertices.push_back({{high.x, low.y}, {to.x, from.y}, layer, tint});
}

} // namespace platform
