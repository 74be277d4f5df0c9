/*
 * Passes a graphic's quads through its mesh effects. The first RequestRebuild() creates the effect
 * cache, and from then on FinalQuads() takes the path through QuadsWithEffects().
 */
#include "platform/interface/Graphic.h"

#include "platform/interface/effects/MeshEffect.h"
#include "platform/objects/Object.h"

namespace platform {

DESCRIBE(Graphic, Component, color, takesTouches, material)

// The graphic may have been added after its effects.
void Graphic::OnCreate() {
    if (Get<MeshEffect>()) RequestRebuild();
}

void Graphic::RequestRebuild() {
    if (!m_effects) m_effects = std::make_unique<MeshEffectCache>();
    m_effects->Invalidate();
}

const InterfaceQuads& Graphic::QuadsWithEffects(const Rectangle& rectangle, float pixelsPerUnit,
                                                bool& hasChanged) {
    bool isSourceNew = false;
    const InterfaceQuads& source = Quads(rectangle.Size(), pixelsPerUnit, isSourceNew);
    if (isSourceNew) m_effects->Invalidate();
    // The effects receive the tint here because FinalTint() returns a default colour once the
    // cache exists.
    hasChanged |= m_effects->Update(source, rectangle, Tint());
    return m_effects->Quads();
}

} // namespace platform
