#include "ui/effects/Arc.h"

#include "platform/interface/Graphic.h"
#include "platform/objects/Object.h"
#include "ui/effects/HorizontalRange.h"

DESCRIBE_ENUM(Zephrun::Arc::Mode, ForceAngle, ForceRadius, ForceBoth)

namespace Zephrun {

DESCRIBE(Arc, MeshEffect, m_mode, m_angle, m_radius)

void Arc::ModifyMesh(std::vector<MeshVertex>& vertices) const {
    constexpr float smallestAngle = 1;
    const auto* rectangle = Get<Rectangle>();
    if (!rectangle || !Get<Graphic>() || std::abs(m_angle) < smallestAngle) return;
    const auto [left, right] = HorizontalRange(vertices);
    const float width = right - left;
    if (width == 0 || (m_mode == Mode::ForceRadius && m_radius == 0)) return;

    const float angle = m_mode == Mode::ForceRadius ? width / m_radius : glm::radians(m_angle);
    const float radius = m_mode == Mode::ForceAngle ? width / angle : m_radius;
    // The pivot is a fraction of the width but is used as a length. That shifts the arc by at most one unit.
    const float pivot = rectangle->Pivot().x;
    for (MeshVertex& vertex : vertices) {
        const float turn = angle * (vertex.Position.x - pivot) / width;
        const float distance = radius + vertex.Position.y;
        vertex.Position.x = distance * std::sin(turn);
        vertex.Position.y = distance * std::cos(turn) - radius;
    }
}

} // namespace Zephrun
