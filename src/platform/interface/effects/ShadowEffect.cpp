/*
 * Adds shifted, recoloured copies of a graphic's triangles behind it. The shadow and the outline
 * share InsertCopies and differ in the offsets they pass.
 */
#include "platform/interface/effects/ShadowEffect.h"

#include <algorithm>
#include <utility>

namespace platform {

DESCRIBE(ShadowEffect, MeshEffect, effectColor, SetEffectColor, effectDistance, SetEffectDistance, m_color,
         m_distance)
DESCRIBE(OutlineEffect, ShadowEffect)

void ShadowEffect::SetEffectColor(const Color& color) {
    // The exchange returns the old colour, so setting an equal one costs no rebuild.
    if (std::exchange(m_color, color) != color) RequestRebuild();
}

void ShadowEffect::SetEffectDistance(const glm::vec2& distance) {
    if (std::exchange(m_distance, distance) != distance) RequestRebuild();
}

void ShadowEffect::ModifyMesh(std::vector<MeshVertex>& vertices) const {
    InsertCopies(vertices, {m_distance});
}

void ShadowEffect::InsertCopies(std::vector<MeshVertex>& vertices,
                                std::initializer_list<glm::vec2> offsets) const {
    // Fixed before the list grows, so that copies are never copied again: 6 vertices and 4 offsets
    // end as 30.
    const std::size_t count = vertices.size();
    for (const glm::vec2& offset : offsets) {
        for (std::size_t i = 0; i < count; ++i) {
            MeshVertex copy = vertices[i];
            copy.Position += glm::vec3(offset, 0);
            // Faded vertices cast a fainter copy: alpha 0.5 under the default colour gives 0.25.
            copy.Tint = m_color.WithAlpha(m_color.A * copy.Tint.A);
            copy.IsFontOutline = false;
            vertices.push_back(copy);
        }
    }
    // Moves the originals behind the copies in the list, so they are drawn on top.
    std::ranges::rotate(vertices, vertices.begin() + static_cast<std::ptrdiff_t>(count));
}

void OutlineEffect::ModifyMesh(std::vector<MeshVertex>& vertices) const {
    const float x = effectDistance().x, y = effectDistance().y;
    InsertCopies(vertices, {{x, y}, {x, -y}, {-x, y}, {-x, -y}});
}

} // namespace platform
