/*
 * Loads a font face on a worker thread and turns its characters into measurements and atlas
 * bitmaps on demand. The constructor starts the load and keeps a future; LoadedFace waits for it
 * on first use and then owns the face. Advance, SideBearings and Find each look in their own cache
 * first and go to the face only for a new entry, or in Find also for a bitmap that the atlas no
 * longer holds. Without a face, measurements are zero and glyphs are empty.
 */
#include "platform/drawing/fonts/Font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_ADVANCES_H
#include FT_GLYPH_H
#include FT_STROKER_H

#include "platform/Errors.h"
#include "platform/drawing/fonts/FontFile.h"
#include "platform/drawing/pictures/Workers.h"
#include "platform/log/Console.h"

namespace platform {

// Each face has its own FreeType library, so that two faces can load in parallel.
struct Font::Face {
    FT_Library Library = nullptr;
    FT_Face Handle = nullptr;
    FT_Stroker Stroker = nullptr;
    int Size = 0;

    Face() { FT_Init_FreeType(&Library); }
    ~Face() {
        // The stroker belongs to the library, so it must go first. FT_Done_FreeType then also
        // frees the face.
        if (Stroker) FT_Stroker_Done(Stroker);
        FT_Done_FreeType(Library);
    }

    static std::unique_ptr<Face> Open(bool isBold);
    Glyph Rasterize(char32_t character, int size, float outline);
};

std::unique_ptr<Font::Face> Font::Face::Open(bool isBold) {
    const std::optional<FontFile> file = FontFile::Find(isBold);
    auto face = std::make_unique<Face>();
    if (!file || FT_New_Face(face->Library, file->Path.c_str(), file->Index, &face->Handle) != 0)
        return nullptr;
    if (FT_Get_Char_Index(face->Handle, U'中') == 0) return nullptr; // fontconfig may fall back to any font
    FT_Stroker_New(face->Library, &face->Stroker);
    return face;
}

Font::Glyph Font::Face::Rasterize(char32_t character, int size, float outline) {
    Glyph glyph;
    if (size != Size) FT_Set_Pixel_Sizes(Handle, 0, size);
    Size = size;
    FT_Glyph ftGlyph = nullptr;
    // The stroker works on outlines, so bitmaps embedded in the font are not wanted.
    if (FT_Load_Char(Handle, character, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT) != 0) return glyph;
    if (FT_Get_Glyph(Handle->glyph, &ftGlyph) != 0) return glyph;
    if (outline > 0) {
        // FreeType takes the radius in 1/64 pixel: 1.25 pixels become 80.
        FT_Stroker_Set(Stroker, static_cast<FT_Fixed>(outline * 64), FT_STROKER_LINECAP_ROUND,
                       FT_STROKER_LINEJOIN_ROUND, 0);
        FT_Glyph_Stroke(&ftGlyph, Stroker, true);
    }
    // Here and in the stroke call, true replaces the old glyph on success, so a single
    // FT_Done_Glyph is enough on each path.
    if (FT_Glyph_To_Bitmap(&ftGlyph, FT_RENDER_MODE_NORMAL, nullptr, true) == 0) {
        const auto* rendered = reinterpret_cast<FT_BitmapGlyph>(ftGlyph);
        const FT_Bitmap& bitmap = rendered->bitmap;
        glyph.Size = {bitmap.width, bitmap.rows};
        // FreeType gives the top edge above the baseline: a top of 10 with 14 rows puts the bottom
        // at -4.
        glyph.Corner = {rendered->left, rendered->top - glyph.Size.y};
        Pixels pixels(glyph.Size);
        for (int y = 0; y < glyph.Size.y; ++y) {
            // Row 0 of the pixels is the bottom one, so the rows are copied in reverse.
            const unsigned char* row = bitmap.buffer + ptrdiff_t(glyph.Size.y - 1 - y) * bitmap.pitch;
            // Copies the coverage into all four channels: 0x80 becomes 0x80808080.
            for (int x = 0; x < glyph.Size.x; ++x) pixels.At(x, y) = row[x] * 0x01010101u;
        }
        if (glyph.Size.x > 0) glyph.Region = Atlas::Get().Add(std::move(pixels));
    }
    FT_Done_Glyph(ftGlyph);
    return glyph;
}

Font::Font(bool isBold) {
    // A promise can't be copied; sharing it keeps the lambda copyable.
    const auto promise = std::make_shared<std::promise<std::unique_ptr<Face>>>();
    m_loading = promise->get_future();
    Workers::Get().Run([promise, isBold] { promise->set_value(Face::Open(isBold)); });
}

Font::~Font() = default;

Font& Font::Regular() {
    static Font s_font(false);
    return s_font;
}

Font& Font::Bold() {
    static Font s_font(true);
    return s_font;
}

void Font::Preload() {
    Regular();
    Bold();
}

void Font::Require() {
    if (!Regular().LoadedFace())
        throw Error("No font with Chinese characters was found: install the package fonts-noto-cjk.");
    // LoadedFace has already used up the future, so it won't overwrite this replacement.
    if (!Bold().LoadedFace()) Bold().m_face = Face::Open(false);
    if (!(Bold().m_face->Handle->style_flags & FT_STYLE_FLAG_BOLD))
        Console::NotifyUser("No bold font was found, so bold text uses the regular font: install the package "
                            "fonts-noto-cjk.");
}

Font::Face* Font::LoadedFace() {
    // get() blocks until the worker is done and leaves the future invalid, so this runs once.
    if (m_loading.valid()) m_face = m_loading.get();
    return m_face.get();
}

float Font::Advance(char32_t character) {
    const auto [entry, isNew] = m_advances.try_emplace(character, 0.0f);
    if (isNew && LoadedFace()) {
        FT_Fixed advance = 0;
        const FT_UInt index = FT_Get_Char_Index(m_face->Handle, character);
        FT_Get_Advance(m_face->Handle, index, FT_LOAD_NO_SCALE, &advance);
        // Unscaled advances are in font units: 500 of 1000 units per em gives 0.5.
        entry->second = static_cast<float>(advance) / m_face->Handle->units_per_EM;
    }
    return entry->second;
}

glm::vec2 Font::SideBearings(char32_t character) {
    const auto [entry, isNew] = m_sideBearings.try_emplace(character, 0.0f);
    if (isNew && LoadedFace() && FT_Load_Char(m_face->Handle, character, FT_LOAD_NO_SCALE) == 0) {
        const FT_Glyph_Metrics& metrics = m_face->Handle->glyph->metrics;
        const auto right = metrics.horiAdvance - metrics.horiBearingX - metrics.width;
        entry->second =
            glm::vec2(metrics.horiBearingX, right) / static_cast<float>(m_face->Handle->units_per_EM);
    }
    return entry->second;
}

const Font::Glyph& Font::Find(char32_t character, int size, float outline) {
    // Outlines are cached in quarter pixels, because finer steps are not visible.
    const auto quarters = static_cast<uint64_t>(std::lround(outline * 4));
    // The character takes the low 24 bits, the size the next 16 and the outline the rest. An
    // outline of 1.3 is stored as 5 quarters and drawn as 1.25 pixels.
    const uint64_t key = uint64_t(character) | uint64_t(size) << 24 | quarters << 40;
    const auto [entry, isNew] = m_glyphs.try_emplace(key);
    Glyph& glyph = entry->second;
    // Empty glyphs have no region in the atlas, so they never become stale.
    const bool isStale = glyph.Size.x > 0 && !Atlas::Get().IsValid(glyph.Region);
    if ((isNew || isStale) && LoadedFace()) glyph = m_face->Rasterize(character, size, quarters / 4.0f);
    return glyph;
}

} // namespace platform
