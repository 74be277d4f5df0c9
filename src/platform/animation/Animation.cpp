/*
 * Updates the registered clip holders, each with its own delta and its own guard, and skips
 * components already marked for destruction.
 */
#include "platform/animation/Animation.h"

#include "platform/animation/ClipHolder.h"
#include "platform/objects/Guarded.h"

namespace platform {

void Animation::Animate() {
    Holders().ForEach([](Component& component) {
        if (component.IsMarkedForDestruction()) return;
        auto& holder = static_cast<ClipHolder&>(component);
        RunGuarded(holder, "Animate", [&] { holder.Animate(holder.Delta()); });
    });
}

} // namespace platform
