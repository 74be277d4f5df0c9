/*
 * Gives the chevron material a horizontal coordinate relative to the graphic's own width: between
 * x = 10 and 30, a vertex at 15 gets 0.25.
 */
#include "ui/effects/ProgressLadderChevronBar.h"

#include "ui/effects/HorizontalRange.h"

namespace Zephrun {

DESCRIBE(ProgressLadderChevronBar, MeshEffect)

void ProgressLadderChevronBar::ModifyMesh(std::vector<MeshVertex>& vertices) const {
    const auto [left, right] = HorizontalRange(vertices);
    if (left == right) return;
    for (MeshVertex& vertex : vertices)
        vertex.Coordinates[1] = {(vertex.Position.x - left) / (right - left), 0};
}

} // namespace Zephrun
