/*
 * Moves vertices in proportion to their distance from the mean: with m_horizontal at 0.5, one that
 * is 10 above it moves 5 to the right.
 */
#include "ui/effects/Shear.h"

namespace Zephrun {

DESCRIBE(Shear, MeshEffect, m_vertical, m_horizontal)

void Shear::ModifyMesh(std::vector<MeshVertex>& vertices) const {
    glm::vec3 sum(0);
    for (const MeshVertex& vertex : vertices) sum += vertex.Position;
    const glm::vec3 center = sum / static_cast<float>(vertices.size());
    for (MeshVertex& vertex : vertices) {
        const glm::vec3 offset = vertex.Position - center;
        vertex.Position += glm::vec3(offset.y * m_horizontal, offset.x * m_vertical, 0);
    }
}

} // namespace Zephrun
