/*
 * Converts between encoded images and bitmaps in memory, with SDL surfaces as the step between.
 * Decode and RasterizeSvg both end in TakeSurface, which fixes the channel order and flips the
 * rows; EncodePng flips them back. Loading does not premultiply the colours, so a caller that
 * needs this calls Premultiply afterwards.
 */
#include "platform/drawing/pictures/Pixels.h"

#include <fstream>
#include <sstream>

#include <SDL2/SDL_image.h>
#include <pugixml.hpp>

#include "platform/Errors.h"

namespace platform {
namespace {

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

// Flips the rows: an SDL surface starts with the top row, `Pixels` with the bottom row.
void CopyRows(const uint32_t* from, uint32_t* to, glm::ivec2 size, int fromPitch, int toPitch) {
    // Both pitches count pixels, while SDL's count bytes, so callers divide those by 4. Of three
    // rows, row 0 goes to row 2.
    for (int y = 0; y < size.y; ++y) {
        std::copy_n(from + ptrdiff_t(y) * fromPitch, size.x, to + ptrdiff_t(size.y - 1 - y) * toPitch);
    }
}

// Takes ownership of the surface and frees it. Null is allowed and gives nothing, so callers can
// pass on a failed load unchecked.
std::optional<Pixels> TakeSurface(SDL_Surface* loaded) {
    const Surface original(loaded, &SDL_FreeSurface);
    const Surface surface(loaded ? SDL_ConvertSurfaceFormat(loaded, SDL_PIXELFORMAT_RGBA32, 0) : nullptr,
                          &SDL_FreeSurface);
    if (!surface) return std::nullopt;
    Pixels pixels({surface->w, surface->h});
    CopyRows(static_cast<const uint32_t*>(surface->pixels), pixels.Data.data(), pixels.Size,
             surface->pitch / 4, surface->w);
    return pixels;
}

// SDL_image keeps an SVG's aspect ratio, so the SVG is rewritten to have the requested size.
std::string StretchTo(std::string_view svg, glm::ivec2 size) {
    pugi::xml_document document;
    document.load_buffer(svg.data(), svg.size());
    pugi::xml_node root = document.document_element();
    const auto set = [&](const char* name, const std::string& value) {
        pugi::xml_attribute attribute = root.attribute(name);
        if (!attribute) attribute = root.append_attribute(name);
        attribute.set_value(value.c_str());
    };
    // This must happen before the width and height are overwritten. A 40 x 30 SVG stretched to 80
    // x 80 needs the box "0 0 40 30"; without it the drawing would keep its scale.
    if (!root.attribute("viewBox")) {
        set("viewBox",
            "0 0 " + std::string(root.attribute("width").value()) + " " + root.attribute("height").value());
    }
    set("width", std::to_string(size.x));
    set("height", std::to_string(size.y));
    set("preserveAspectRatio", "none");
    std::ostringstream text;
    document.save(text, "", pugi::format_raw);
    return std::move(text).str();
}

} // namespace

// Red is in the lowest byte and alpha in the highest: 0x800000FF is full red with an alpha of
// 128/255.
Color Pixels::ColorAt(int x, int y) const {
    const uint32_t value = At(x, y);
    return {(value & 255) / 255.0f, ((value >> 8) & 255) / 255.0f, ((value >> 16) & 255) / 255.0f,
            (value >> 24) / 255.0f};
}

// Call this once per bitmap, since a second pass would darken translucent pixels again.
void Pixels::Premultiply() {
    for (uint32_t& pixel : Data) {
        const uint32_t opacity = pixel >> 24;
        if (opacity == 255) continue;
        // Adding 127 rounds to the nearest value: 201 at opacity 128 is 100.9 and becomes 101. The
        // shift applies to the finished quotient.
        const auto scaled = [&](int shift) {
            return (((pixel >> shift) & 255) * opacity + 127) / 255 << shift;
        };
        pixel = scaled(0) | scaled(8) | scaled(16) | opacity << 24;
    }
}

std::optional<Pixels> Pixels::Decode(std::span<const std::byte> file) {
    SDL_RWops* reader = SDL_RWFromConstMem(file.data(), static_cast<int>(file.size()));
    // The 1 makes SDL_image close the reader, even on failure.
    return TakeSurface(reader ? IMG_Load_RW(reader, 1) : nullptr);
}

std::optional<Pixels> Pixels::RasterizeSvg(std::string_view svg, glm::ivec2 size) {
    const std::string stretched = StretchTo(svg, size);
    SDL_RWops* reader = SDL_RWFromConstMem(stretched.data(), static_cast<int>(stretched.size()));
    if (!reader) return std::nullopt;
    SDL_Surface* drawn = IMG_LoadSizedSVG_RW(reader, size.x, size.y);
    // Unlike IMG_Load_RW above, the SVG loader leaves the reader open.
    SDL_RWclose(reader);
    std::optional<Pixels> pixels = TakeSurface(drawn);
    // Callers rely on the exact size, for example to place the pixels in the atlas.
    if (pixels && pixels->Size != size) return std::nullopt;
    return pixels;
}

std::vector<std::byte> Pixels::EncodePng() const {
    const Surface surface(SDL_CreateRGBSurfaceWithFormat(0, Size.x, Size.y, 32, SDL_PIXELFORMAT_RGBA32),
                          &SDL_FreeSurface);
    if (!surface)
        throw Error("No memory for a picture of " + std::to_string(Size.x) + " x " + std::to_string(Size.y));
    CopyRows(Data.data(), static_cast<uint32_t*>(surface->pixels), Size, Size.x, surface->pitch / 4);

    // The buffer cannot grow, so it holds the raw pixels plus some room for overhead: 100 x 50
    // pixels get 24096 bytes. If that is too little, writing fails and the method throws.
    std::vector<std::byte> file(Data.size() * 4 + 4096);
    SDL_RWops* writer = SDL_RWFromMem(file.data(), static_cast<int>(file.size()));
    // The 0 keeps the writer open, because its position then tells how many bytes were written.
    const bool written = IMG_SavePNG_RW(surface.get(), writer, 0) == 0;
    file.resize(static_cast<size_t>(SDL_RWtell(writer)));
    SDL_RWclose(writer);
    if (!written) throw Error("The picture could not be encoded as PNG: " + std::string(SDL_GetError()));
    return file;
}

void Pixels::SavePng(const std::filesystem::path& path) const {
    // Encoding comes first, so that a failure there leaves an existing file untouched.
    const std::vector<std::byte> file = EncodePng();
    std::ofstream stream(path, std::ios::binary);
    stream.write(reinterpret_cast<const char*>(file.data()), static_cast<std::streamsize>(file.size()));
    // Small files may sit in the stream's buffer until now, so a full disk may only show here.
    if (!stream.flush()) throw Error("The picture could not be written to " + path.string());
}

} // namespace platform
