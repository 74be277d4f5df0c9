#include "platform/world/ModelColours.h"

#include "platform/objects/Object.h"
#include "platform/world/MeshRenderer.h"

namespace platform {

DESCRIBE(ModelColours, Component, m_palette)

void ModelColours::Apply() const {
    for (MeshRenderer* renderer : Owner().GetAllInSubtree<MeshRenderer>(Object::Include::Inactive))
        renderer->SetPalette(m_palette);
}

} // namespace platform
