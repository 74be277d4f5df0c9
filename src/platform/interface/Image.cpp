/*
 * Builds an image's quads and caches them with the inputs they came from. A nine-slice picture is
 * built at the filled size, while any other is built at full size and then cropped.
 */
#include "platform/interface/Image.h"

#include "platform/drawing/pictures/Atlas.h"

namespace platform {

DESCRIBE(Image, Graphic, sprite, fillAmount, fillsUpwards)

namespace {

// Crops the quads at `limit` on the given axis.
void Crop(InterfaceQuads& quads, int axis, float limit) {
    for (std::size_t first = 0; first < quads.Vertices.size(); first += 4) {
        const std::span<InterfaceVertex, 4> quad(&quads.Vertices[first], 4);
        // These are copies because the loop below overwrites the corners. Vertices 0 and 2 are
        // opposite corners.
        const InterfaceVertex low = quad[0], high = quad[2];
        const float length = high.Position[axis] - low.Position[axis];
        const float fraction = std::clamp((limit - low.Position[axis]) / length, 0.0f, 1.0f);
        for (InterfaceVertex& vertex : quad) {
            // Only the far side moves. For a quad from 0 to 100 and a limit of 25, it moves to 25
            // and its coordinate to a quarter of the way. A quad wholly beyond the limit collapses
            // to no area.
            if (vertex.Position[axis] != high.Position[axis]) continue;
            vertex.Position[axis] = low.Position[axis] + length * fraction;
            vertex.Coordinates[axis] = glm::mix(low.Coordinates[axis], high.Coordinates[axis], fraction);
        }
    }
}

} // namespace

const InterfaceQuads& Image::Quads(const glm::vec2& size, float pixelsPerUnit, bool& hasChanged) {
    const int axis = fillsUpwards ? 1 : 0;
    glm::vec2 filled = size;
    filled[axis] *= fillAmount > 0 ? std::min(fillAmount, 1.0f) : 0; // also for NaN
    Source source{sprite, size, filled, pixelsPerUnit, Atlas::Get().CurrentTexture()};
    // Quads that are not final are rebuilt on every call, even with equal inputs, until the
    // picture is ready.
    if (m_isFinal && source == m_source) return m_quads;
    m_source = std::move(source);
    hasChanged = true;

    Picture& picture = sprite ? *sprite : *Picture::White();
    const bool isNineSlice = picture.HasBorder();
    m_isFinal = picture.BuildQuads({0, 0}, isNineSlice ? filled : size, pixelsPerUnit, m_quads);
    if (!isNineSlice && filled != size) Crop(m_quads, axis, filled[axis]);
    return m_quads;
}

} // namespace platform
