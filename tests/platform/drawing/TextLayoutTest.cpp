/*
 * Lays out short texts and checks the result through its geometry: the corners of the glyph quads,
 * the size and the number of lines. A text goes in through Set with a style and an area, and
 * Quads(1) gives four corners for each visible glyph, with y upwards. The helpers rely on the
 * order of the corners: the first is the lower left one and the third the upper right.
 */
#include "platform/drawing/fonts/TextLayout.h"

namespace platform {
namespace {

constexpr float Size = 20;

// Returns the number of glyphs on each line. An ideograph is as wide as the font size.
std::vector<int> GlyphsPerLine(std::string_view text, float widthInLetters) {
    TextLayout layout;
    layout.Set(text, {.Size = Size, .Alignment = {0, 1}}, {widthInLetters * Size, 1000});
    const float lineHeight = layout.Size().y / layout.Lines();
    std::vector<int> letters(layout.Lines());
    const std::vector<InterfaceVertex>& vertices = layout.Quads(1).Vertices;
    for (size_t i = 0; i < vertices.size(); i += 4) {
        const float middle = (vertices[i].Position.y + vertices[i + 2].Position.y) / 2;
        ++letters.at(static_cast<size_t>((1000 - middle) / lineHeight));
    }
    return letters;
}

TEST(TextLayout, BreaksLinesWhereReadersExpectIt) {
    using Lines = std::vector<int>;
    EXPECT_EQ(GlyphsPerLine("风车转动不停", 4), (Lines{4, 2}));
    // The second letter would fit into 2.2 widths, but it moves down with its comma.
    EXPECT_EQ(GlyphsPerLine("风车，转动。", 2.2f), (Lines{1, 2, 1, 2})) << "closing marks never begin a line";
    EXPECT_EQ(GlyphsPerLine("风车（转动）", 3.2f), (Lines{2, 2, 2})) << "opening marks never end a line";
    EXPECT_EQ(GlyphsPerLine("风起了，风车转动", 7), (Lines{4, 4})) << "a line ends after a pause";
    // A break after the comma would give 2, 5 and 2.
    EXPECT_EQ(GlyphsPerLine("来，风车转动不停呀", 5), (Lines{5, 4})) << "unless that takes another line";
    EXPECT_EQ(GlyphsPerLine("来，风车转动不停呀", 8), (Lines{7, 2})) << "or leaves a very short line";
    // 4, 5, 5 and 5 would need no more lines, yet the break after the comma is not taken.
    EXPECT_EQ(GlyphsPerLine("风起了，风车转动不停风车转动不停风车转", 5), (Lines{5, 5, 5, 4}))
        << "long texts stay full";
    // The no-break space takes width but has no glyph, so the second line holds 6 letters and not
    // 7.
    EXPECT_EQ(GlyphsPerLine("风\n\u00A0风起了，风车转动", 7), (Lines{1, 6, 2})) << "and so do indented ones";
    EXPECT_EQ(GlyphsPerLine("风车转动", 3), (Lines{2, 2})) << "no letter stands alone on the last line";
    EXPECT_EQ(GlyphsPerLine("转动800米", 4), (Lines{2, 4})) << "nor without its number";
    EXPECT_EQ(GlyphsPerLine("catch the wind", 5.2f), (Lines{8, 4})) << "words stay whole";
    EXPECT_EQ(GlyphsPerLine("wwwwwwwwww", 3), (Lines{3, 3, 3, 1})) << "a word longer than the line is cut";
    EXPECT_EQ(GlyphsPerLine("风\n\n车", 4), (Lines{1, 0, 1}));
    EXPECT_TRUE(GlyphsPerLine("", 4).empty());
}

TEST(TextLayout, AlignsTheTextInItsArea) {
    TextLayout layout;
    const auto box = [&](glm::vec2 alignment) {
        layout.Set("风车", {.Size = Size, .Alignment = alignment}, {200, 100});
        const std::vector<InterfaceVertex>& vertices = layout.Quads(1).Vertices;
        return std::pair(vertices.front().Position, vertices[vertices.size() - 2].Position);
    };
    EXPECT_LT(box({0, 0}).first.x, 4);
    EXPECT_LT(box({0, 0}).first.y, 8);
    EXPECT_GT(box({1, 1}).second.x, 196);
    EXPECT_GT(box({1, 1}).second.y, 92);
    const auto [low, high] = box({0.5f, 0.5f});
    EXPECT_NEAR((low.x + high.x) / 2, 100, 1);
    EXPECT_NEAR((low.y + high.y) / 2, 50, 1.5);
}

// Half of a full-width mark is empty.
TEST(TextLayout, CentresTheInkOfALineThatEndsInPunctuation) {
    TextLayout layout;
    const auto edges = [&](std::string_view text, float alignment) {
        layout.Set(text, {.Size = 40, .Alignment = {alignment, 0.5f}}, {200, 100});
        const std::vector<InterfaceVertex>& vertices = layout.Quads(1).Vertices;
        return glm::vec2(vertices.front().Position.x, vertices[vertices.size() - 2].Position.x);
    };
    for (const char* text : {"恭喜！", "风车。", "（风车", "“风车”", "风车"}) {
        const glm::vec2 ink = edges(text, 0.5f);
        EXPECT_NEAR((ink.x + ink.y) / 2, 100, 2) << text;
    }
    EXPECT_EQ(edges("恭喜！", 0).x, edges("恭喜", 0).x);
    // Three letters of 40 start at 80, plus the blank before the first glyph, which the
    // left-aligned text measures.
    EXPECT_EQ(edges("恭喜！", 1).x, 200 - 3 * 40 + edges("恭喜", 0).x) << "only centred lines move";
}

TEST(TextLayout, ParsesColorTagsOnlyWhenEnabled) {
    TextLayout layout;
    const std::string_view text = "<color=#FF0000>a</color>b";
    layout.Set(text, {.HasColors = true}, {500, 100});
    const std::vector<InterfaceVertex>& vertices = layout.Quads(1).Vertices;
    ASSERT_EQ(vertices.size(), 8u);
    EXPECT_EQ(vertices[0].Tint, (Color{1, 0, 0}));
    EXPECT_EQ(vertices[4].Tint, Color());
    // Without HasColors all 25 characters are drawn, tags included.
    layout.Set(text, {.IsWrapped = false}, {500, 100});
    EXPECT_EQ(layout.Quads(1).Vertices.size(), 4 * text.size());
}

TEST(TextLayout, ShrinksToFitAndThenEndsWithAnEllipsis) {
    // At 20, the smallest size, four letters need 80 units, so 70 leaves room for two and the
    // ellipsis. In the last case the width would allow letters of 40, but two lines must also fit
    // into 72, which holds the size at 30.
    const struct {
        glm::vec2 Area;
        bool IsWrapped;
        float Width; // of the longest line; an ideograph is as wide as the font size
    } cases[] = {
        {{500, 40}, false, 4 * 40}, // fits as it is
        {{100, 40}, false, 4 * 25}, // too narrow
        {{500, 30}, false, 4 * 30}, // too low
        {{70, 40}, false, 3 * 20},  // two letters and the ellipsis
        {{10, 40}, false, 20},      // only the ellipsis
        {{80, 72}, true, 2 * 30},   // wraps into two lines
    };
    TextLayout layout;
    for (const auto& [area, isWrapped, width] : cases) {
        const TextStyle style{.Size = 40, .MinSize = 20, .IsWrapped = isWrapped};
        layout.Set("风车转动", style, area);
        EXPECT_FLOAT_EQ(layout.Size().x, width);
        EXPECT_FALSE(layout.Set("风车转动", style, area)) << "the result is cached";
    }
    layout.Set("1,234,567", {.Size = 40, .MinSize = 20, .IsWrapped = false}, {40, 40});
    EXPECT_GT(layout.Size().x, 40) << "a number is never cut";
}

} // namespace
} // namespace platform
