#pragma once

#include "platform/interface/Image.h"

namespace platform {

// Draws its picture once for each particle of the ParticleSystem on its object. In a layout file it is the
// element "particleImage", which also takes the attributes of ParticleSystem.h:
//
//     <particleImage rect="top 0 0 * 0" sprite="results/confetti" playAutomatically="true" loop="true"
//                    rate="9" size="18 24" velocity="0 -200 0" lifetime="7" spin="200 400"/>
//
// Particles start within the rectangle, move with it and run in real time. Lengths are in units, and `size`
// is the width of the picture. It takes no touches.
class ParticleImage : public Image {
    REFLECTED
public:
    ParticleImage() { takesTouches = false; }

    const InterfaceQuads& Quads(const glm::vec2& size, float pixelsPerUnit, bool& hasChanged) override;

protected:
    // Sets up the particle system, which runs later in the same phase.
    void OnLate() override;

private:
    InterfaceQuads m_particleQuads{.CanSnap = false};
};

} // namespace platform
