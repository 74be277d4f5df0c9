#include "platform/drawing/pictures/Atlas.h"

namespace platform {
namespace {

constexpr int Gap = 1; // empty pixels between items, so that neighbours do not bleed in

} // namespace

Atlas& Atlas::Get() {
    static Atlas s_atlas;
    return s_atlas;
}

Atlas::Region Atlas::Add(const Pixels& pixels) {
    Shelf& shelf = FindShelf(pixels.Size + Gap);
    const glm::ivec2 corner(shelf.Used + Gap, shelf.Bottom + Gap);
    shelf.Used += pixels.Size.x + Gap;
    m_texture->Write(pixels, corner, shelf.Layer);
    constexpr float size = LayerSize;
    return {glm::vec2(corner) / size, glm::vec2(corner + pixels.Size) / size, float(shelf.Layer),
            m_generation};
}

void Atlas::ResetIfFull() {
    constexpr int maxLayers = 16;
    if (m_texture->Layers() > maxLayers) Reset();
}

void Atlas::Reset() {
    ++m_generation;
    m_texture = std::make_shared<Texture>(glm::ivec2(LayerSize));
    m_sheet = m_texture;
    m_shelves.clear();
    m_top = 0;
    Pixels white(glm::ivec2(3));
    std::ranges::fill(white.Data, ~0u);
    m_white = Add(white);
    m_white.Min = m_white.Max = (m_white.Min + m_white.Max) / 2.0f;
}

// Returns the shortest shelf that has room and wastes little height, or adds a new shelf.
Atlas::Shelf& Atlas::FindShelf(glm::ivec2 size) {
    Shelf* best = nullptr;
    for (Shelf& shelf : m_shelves) {
        const bool fits = shelf.Height >= size.y && shelf.Height <= size.y + size.y / 4 + 4;
        if (fits && shelf.Used + size.x + Gap <= LayerSize && (!best || shelf.Height < best->Height))
            best = &shelf;
    }
    if (best) return *best;
    if (m_top + size.y + Gap > LayerSize) {
        m_texture->AddLayer();
        m_top = 0;
    }
    m_shelves.push_back({m_texture->Layers() - 1, m_top, size.y, 0});
    m_top += size.y;
    return m_shelves.back();
}

} // namespace platform
