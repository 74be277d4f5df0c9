#pragma once

#include "core/Platform.h"
#include "platform/interface/effects/MeshEffect.h"

namespace Zephrun {

// Bends its graphic around a circle whose centre lies below the pivot. Only the corners move, so it suits a
// text, in which every glyph has its own quad.
class Arc : public MeshEffect {
    REFLECTED
public:
    enum class Mode : int32_t {
        ForceAngle = 0,  // the radius follows from the graphic's width
        ForceRadius = 1, // the angle follows from it
        ForceBoth = 2    // the graphic is stretched to fit
    };

    void ModifyMesh(std::vector<MeshVertex>& vertices) const override;

private:
    Mode m_mode = Mode::ForceAngle;
    float m_angle = 0; // in degrees; below 1 the effect is off, also with ForceRadius
    float m_radius = 10;
};

} // namespace Zephrun
