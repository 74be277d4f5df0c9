#include "platform/drawing/pictures/Atlas.h"

namespace platform {
namespace {

constexpr int Gap = 1; // empty pixels around each item, so that neighbours do not bleed in

} // namespace

Atlas& Atlas::Get() {
    static Atlas s_atlas;
    return s_atlas;
}

Atlas::Region Atlas::Add(Pixels pixels) {
    const glm::ivec2 size = pixels.Size;
    std::optional<glm::ivec2> room;
    int layer = 0;
    while (!(room = TakeRoom(m_skylines[layer], size + Gap))) {
        if (++layer < std::ssize(m_skylines)) continue;
        m_skylines.emplace_back();
        m_texture->AddLayer();
    }
    const glm::ivec2 corner = *room + Gap;
    m_texture->Write(std::move(pixels), corner, layer);
    constexpr float length = LayerSize;
    return {glm::vec2(corner) / length, glm::vec2(corner + size) / length, float(layer), m_generation};
}

void Atlas::ResetIfFull() {
    constexpr int maxLayers = 16;
    if (m_texture->Layers() > maxLayers) Reset();
}

void Atlas::Reset() {
    ++m_generation;
    m_texture = std::make_shared<Texture>(glm::ivec2(LayerSize));
    m_sheet = m_texture;
    m_skylines.assign(1, {});
    Pixels white(glm::ivec2(3));
    std::ranges::fill(white.Data, ~0u);
    m_white = Add(std::move(white));
    m_white.Min = m_white.Max = (m_white.Min + m_white.Max) / 2.0f;
}

// Places an item where it lies lowest. Returns its corner, or nothing if the layer has no room for it.
std::optional<glm::ivec2> Atlas::TakeRoom(Skyline& skyline, glm::ivec2 size) {
    constexpr int end = LayerSize - Gap;
    std::optional<glm::ivec2> lowest;
    for (int x = 0; x + size.x <= end; ++x) {
        if (x > 0 && skyline[x] == skyline[x - 1]) continue; // no better than the column before it
        const int y = *std::max_element(&skyline[x], &skyline[x] + size.x);
        if (y + size.y <= end && (!lowest || y < lowest->y)) lowest = {x, y};
    }
    if (lowest) std::fill_n(&skyline[lowest->x], size.x, lowest->y + size.y);
    return lowest;
}

} // namespace platform
