#include "platform/world/ModelColors.h"

#include "platform/objects/Object.h"
#include "platform/world/MeshRenderer.h"

namespace platform {

DESCRIBE(ModelColors, Component, palette)

void ModelColors::ApplyTo(const Object& subtree) const {
    for (MeshRenderer* renderer : subtree.GetAllInSubtree<MeshRenderer>(Object::Include::Inactive))
        renderer->SetPalette(palette);
}

} // namespace platform
