#include "platform/interface/CanvasModifier.h"

#include "platform/objects/Object.h"

namespace platform {

DESCRIBE(CanvasModifier, Component)

bool CanvasModifier::TakesInput(const Object& object) {
    for (const Object* ancestor = &object; ancestor; ancestor = ancestor->Parent()) {
        for (const auto& component : ancestor->Components()) {
            if (component->IsEnabled() && component->Class().IsA(s_class) &&
                !static_cast<const CanvasModifier&>(*component).AllowsInput())
                return false;
        }
    }
    return true;
}

} // namespace platform
