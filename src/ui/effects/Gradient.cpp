/*
 * Tints vertices by their place along m_direction. ModifyMesh projects the vertices on the
 * direction, maps the range found to 0 to 1, applies offset and scale, and blends the two colours.
 * The setters request a rebuild, because a new value shows only once the mesh is modified again.
 */
#include "ui/effects/Gradient.h"

#include <algorithm>
#include <limits>
#include <utility>

namespace Zephrun {

// SetScale is not listed, because a clip that animates the object's `scale` would find it first.
DESCRIBE(Gradient, MeshEffect, m_start, m_end, m_direction, m_offset, m_scale, StartColour, SetStartColour,
         EndColour, SetEndColour, Offset, SetOffset, Direction, SetDirection)

namespace {

// Blends with 8 bits per channel.
Color BlendAsBytes(const Color& from, const Color& to, float t) {
    const auto bytes = [](const Color& color) {
        return glm::round(glm::clamp(color.ToVector(), 0.0f, 1.0f) * 255.0f);
    };
    // Rounds down after blending: halfway from 0 to 255 is 127.5, which becomes 127.
    const glm::vec4 blend = glm::floor(bytes(from) + (bytes(to) - bytes(from)) * t) / 255.0f;
    return {blend.r, blend.g, blend.b, blend.a};
}

} // namespace

void Gradient::OnCreate() {
    // A zero vector cannot be normalised, so it is replaced by the default direction.
    m_direction = m_direction == glm::vec2(0) ? glm::vec2(0, 1) : glm::normalize(m_direction);
    m_scale = std::max(m_scale, 0.0f);
}

void Gradient::SetStartColour(const Color& color) {
    // The exchange returns the old colour, so setting the same colour again costs no rebuild.
    if (std::exchange(m_start, color) != color) RequestRebuild();
}

void Gradient::SetEndColour(const Color& color) {
    if (std::exchange(m_end, color) != color) RequestRebuild();
}

void Gradient::SetOffset(float offset) {
    m_offset = offset;
    RequestRebuild();
}

void Gradient::SetScale(float scale) {
    m_scale = scale;
    RequestRebuild();
}

void Gradient::SetDirection(const glm::vec2& direction) {
    m_direction = direction;
    RequestRebuild();
}

void Gradient::ModifyMesh(std::vector<MeshVertex>& vertices) const {
    const auto along = [this](const MeshVertex& vertex) {
        return glm::dot(glm::vec2(vertex.Position), m_direction);
    };
    float lowest = std::numeric_limits<float>::infinity(), highest = -lowest;
    for (const MeshVertex& vertex : vertices) {
        if (vertex.IsFontOutline) continue;
        lowest = std::min(lowest, along(vertex));
        highest = std::max(highest, along(vertex));
    }
    // Also true without any counted vertex, as lowest is then still infinity. Both conditions keep
    // the divisions below from dividing by zero.
    if (highest <= lowest || m_scale == 0) return;

    for (MeshVertex& vertex : vertices) {
        if (vertex.IsFontOutline) continue;
        // Scaling is around the middle. With offset 0 and scale 0.5, the place 0.25 gives 0 and
        // 0.75 gives 1, so the outer quarters have a plain colour.
        const float t = (m_offset + (along(vertex) - lowest) / (highest - lowest) - 0.5f) / m_scale + 0.5f;
        vertex.Tint = BlendAsBytes(m_start, m_end, std::clamp(t, 0.0f, 1.0f));
    }
}

} // namespace Zephrun
