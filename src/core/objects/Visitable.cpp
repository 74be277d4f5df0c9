/*
 * Checks components in order with dynamic_cast, which finds the interface whichever component
 * class implements it.
 */
#include "core/objects/Visitable.h"

#include "platform/objects/Object.h"

namespace Zephrun {

Visitable* Visitable::Find(const Object& object) {
    for (const auto& component : object.Components()) {
        if (auto* visitable = dynamic_cast<Visitable*>(component.get())) return visitable;
    }
    return nullptr;
}

} // namespace Zephrun
