#include "platform/world/ModelColors.h"

#include "platform/objects/Object.h"
#include "platform/world/MeshRenderer.h"

namespace platform {

DESCRIBE(ModelColors, Component, palette)

void ModelColors::Apply() const {
    for (MeshRenderer* renderer : Owner().GetAllInSubtree<MeshRenderer>(Object::Include::Inactive))
        renderer->SetPalette(palette);
}

} // namespace platform
