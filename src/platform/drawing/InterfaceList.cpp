#include "platform/drawing/InterfaceList.h"

namespace platform {

void InterfaceList::Clear() {
    m_vertices.clear();
    m_batches.clear();
    m_clips.clear();
}

void InterfaceList::PushClip(glm::vec2 low, glm::vec2 high) {
    const Clip& outer = m_clips.empty() ? Unclipped : m_clips.back();
    const glm::ivec2 inside = glm::max(glm::ivec2(glm::round(low)), outer.Low);
    m_clips.push_back({inside, glm::max(inside, glm::min(glm::ivec2(glm::round(high)), outer.High))});
}

void InterfaceList::PopClip() { m_clips.pop_back(); }

void InterfaceList::Add(const InterfacePieces& pieces, const glm::mat3x2& placement, Colour tint,
                        bool isSnapped, const Material* material) {
    const Clip clip = m_clips.empty() ? Unclipped : m_clips.back();
    if (pieces.Vertices.empty() || tint.A <= 0 || clip.Low.x >= clip.High.x || clip.Low.y >= clip.High.y)
        return;

    const Batch* last = m_batches.empty() ? nullptr : &m_batches.back();
    if (!last || last->Sheet != pieces.Sheet || last->Look != material || !(last->Inside == clip)) {
        m_batches.push_back({pieces.Sheet, material, clip, 0});
    }
    m_batches.back().Pieces += static_cast<uint32_t>(pieces.Vertices.size() / 4);

    const bool isUpright = placement[0].y == 0 && placement[1].x == 0;
    // Just above a half, so that corners that share a fraction of a half round the same way.
    constexpr float half = 0.501f;
    for (const InterfaceVertex& vertex : pieces.Vertices) {
        glm::vec2 position = placement * glm::vec3(vertex.Position, 1);
        if (isSnapped && isUpright) position = glm::floor(position + half);
        m_vertices.push_back({position, vertex.Coordinates, vertex.SecondCoordinates, vertex.Layer,
                              (vertex.Tint * tint).ToBytes()});
    }
}

} // namespace platform
