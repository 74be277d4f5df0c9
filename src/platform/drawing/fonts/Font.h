#pragma once

#include <future>
#include <memory>
#include <unordered_map>

#include "platform/drawing/pictures/Atlas.h"

namespace platform {

// Letters of one weight: how wide they are, and their pictures in the atlas.
class Font {
public:
    // Both open on worker threads; call `Prepare` early. Without fonts on the machine texts are empty.
    static Font& Regular();
    static Font& Bold();
    static void Preload();
    // Waits for both. Raises an Error that says what to install when Chinese cannot be written.
    static void Require();

    struct Glyph {
        Atlas::Region Region;
        glm::ivec2 Corner{0}; // of the picture, from the pen on the base line to its bottom left, in pixels
        glm::ivec2 Size{0};   // 0 for blanks
    };

    // The way to the next letter as a part of the font's size.
    float Advance(char32_t character);
    // The letter in a size in pixels. With an outline it is only that: a band around its edge, this many
    // pixels to either side.
    const Glyph& Find(char32_t character, int size, float outline = 0);

private:
    struct Face;

    explicit Font(bool isBold);
    ~Font();
    Face* Opened();

    std::future<std::unique_ptr<Face>> m_opening;
    std::unique_ptr<Face> m_face;
    std::unordered_map<char32_t, float> m_advances;
    std::unordered_map<uint64_t, Glyph> m_glyphs;
};

} // namespace platform
