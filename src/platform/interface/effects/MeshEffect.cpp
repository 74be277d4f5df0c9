/*
 * Forwards an effect's rebuild request to the graphic on the same object, if there is one.
 */
#include "platform/interface/effects/MeshEffect.h"

#include "platform/interface/Graphic.h"
#include "platform/objects/Object.h"

namespace platform {

DESCRIBE(MeshEffect, Component)

void MeshEffect::RequestRebuild() const {
    if (auto* graphic = Get<Graphic>()) graphic->RequestRebuild();
}

} // namespace platform
