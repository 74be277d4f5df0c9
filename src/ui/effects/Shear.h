#pragma once

#include "core/Platform.h"
#include "platform/interface/effects/MeshEffect.h"

namespace Zephrun {

// Slants its graphic around the mean of its vertices.
class Shear : public MeshEffect {
    REFLECTED
public:
    void ModifyMesh(std::vector<MeshVertex>& vertices) const override;

private:
    float m_vertical = 0;   // above 0, the right side moves up
    float m_horizontal = 0; // above 0, the top moves right
};

} // namespace Zephrun
