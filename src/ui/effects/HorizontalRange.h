#pragma once

#include "platform/interface/effects/MeshEffect.h"
#include "platform/maths/NumberRange.h"

#include <algorithm>

namespace Zephrun {

// Returns the smallest and the largest x of the vertices, which must not be empty.
inline platform::NumberRange HorizontalRange(const std::vector<platform::MeshVertex>& vertices) {
    const auto [left, right] = std::ranges::minmax_element(
        vertices, {}, [](const platform::MeshVertex& vertex) { return vertex.Position.x; });
    return {left->Position.x, right->Position.x};
}

} // namespace Zephrun
