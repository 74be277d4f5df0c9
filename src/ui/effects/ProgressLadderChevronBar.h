#pragma once

#include "core/Platform.h"
#include "platform/interface/effects/MeshEffect.h"

namespace Zephrun {

// Writes each vertex's position across the graphic, from 0 to 1, into its second texture coordinate. The
// material "chevrons" needs it to shape its stripes.
class ProgressLadderChevronBar : public MeshEffect {
    REFLECTED
public:
    void ModifyMesh(std::vector<MeshVertex>& vertices) const override;
};

} // namespace Zephrun
