#pragma once

#include <future>
#include <memory>
#include <unordered_map>

#include "platform/drawing/pictures/Atlas.h"

namespace platform {

// One weight of the game's font. It measures glyphs and caches their bitmaps in the atlas.
class Font {
public:
    // Both fonts load on worker threads, so call `Preload` early. If no font is installed, text is empty.
    static Font& Regular();
    static Font& Bold();
    static void Preload();
    // Waits for both fonts. If there is no Chinese font, throws an Error that says what to install.
    static void Require();

    struct Glyph {
        Atlas::Region Region;
        glm::ivec2 Corner{0}; // in pixels, from the pen on the baseline to the bitmap's bottom left
        glm::ivec2 Size{0};   // 0 for whitespace
    };

    // Returns the distance to the next glyph as a fraction of the font size.
    float Advance(char32_t character);
    // Returns the empty space to the left (x) and to the right (y) of the glyph within its advance, as
    // fractions of the font size.
    glm::vec2 SideBearings(char32_t character);
    // Returns the glyph at a size in pixels. If `outline` is above 0, the bitmap holds only the outline: a
    // stroke that extends this many pixels to each side of the glyph's edge.
    const Glyph& Find(char32_t character, int size, float outline = 0);

private:
    struct Face;

    explicit Font(bool isBold);
    ~Font();
    Face* LoadedFace();

    std::future<std::unique_ptr<Face>> m_loading;
    std::unique_ptr<Face> m_face;
    std::unordered_map<char32_t, float> m_advances;
    std::unordered_map<char32_t, glm::vec2> m_sideBearings;
    std::unordered_map<uint64_t, Glyph> m_glyphs;
};

} // namespace platform
