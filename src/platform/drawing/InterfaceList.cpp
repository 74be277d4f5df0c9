#include "platform/drawing/InterfaceList.h"

namespace platform {
namespace {

// Rounds to the nearest pixel. The small bias makes all corners on a half pixel round the same way. A float
// as large as `whole` has no fraction bits, so adding it rounds, several times faster than std::round.
glm::vec2 Snap(const glm::vec2& position) {
    constexpr float whole = 3 << 22;
    constexpr float bias = 0.001f;
    return position + bias + whole - whole;
}

} // namespace

void InterfaceList::Clear() {
    m_vertices.clear();
    m_batches.clear();
    m_clips.clear();
}

void InterfaceList::PushClip(glm::vec2 min, glm::vec2 max) {
    const Clip& outer = m_clips.empty() ? Unclipped : m_clips.back();
    const glm::ivec2 inside = glm::max(glm::ivec2(glm::round(min)), outer.Min);
    m_clips.push_back({inside, glm::max(inside, glm::min(glm::ivec2(glm::round(max)), outer.Max))});
}

void InterfaceList::PopClip() { m_clips.pop_back(); }

void InterfaceList::Add(const InterfaceQuads& quads, const glm::mat3x2& placement, Color tint, bool isSnapped,
                        const Material* material) {
    const Clip clip = m_clips.empty() ? Unclipped : m_clips.back();
    if (quads.Vertices.empty() || tint.A <= 0 || clip.Min.x >= clip.Max.x || clip.Min.y >= clip.Max.y) return;

    AddToBatches(quads, material, clip);

    const bool isOnPixels = isSnapped && quads.CanSnap && placement[0].y == 0 && placement[1].x == 0;
    const std::size_t first = m_vertices.size();
    m_vertices.resize(first + quads.Vertices.size());
    Vertex* added = &m_vertices[first];
    // Consecutive vertices usually have the same colour, so the packed value is reused.
    Color lastTint = quads.Vertices[0].Tint;
    uint32_t bytes = (lastTint * tint).ToBytes();
    for (const InterfaceVertex& vertex : quads.Vertices) {
        if (vertex.Tint != lastTint) {
            lastTint = vertex.Tint;
            bytes = (lastTint * tint).ToBytes();
        }
        const glm::vec2 position =
            placement[0] * vertex.Position.x + placement[1] * vertex.Position.y + placement[2];
        *added++ = {isOnPixels ? Snap(position) : position, vertex.Coordinates, vertex.SecondCoordinates,
                    bytes};
    }
}

// The glyphs of one text can lie in several layers of the atlas.
void InterfaceList::AddToBatches(const InterfaceQuads& quads, const Material* material, const Clip& clip) {
    for (std::size_t corner = 0; corner < quads.Vertices.size(); corner += 4) {
        const auto layer = static_cast<int>(quads.Vertices[corner].Layer);
        const Batch* last = m_batches.empty() ? nullptr : &m_batches.back();
        if (!last || last->Texture != quads.Texture || last->Layer != layer || last->Material != material ||
            !(last->ClipRect == clip)) {
            m_batches.push_back({quads.Texture, layer, material, clip, 0});
        }
        ++m_batches.back().QuadCount;
    }
}

} // namespace platform
