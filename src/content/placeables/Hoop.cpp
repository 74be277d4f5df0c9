/*
 * Hands out pooled hoops with their collider on, and switches it off at the first contact so that
 * a hoop counts once for each spawn.
 */
#include "content/placeables/Hoop.h"

#include "content/placeables/UsedAnimation.h"
#include "platform/physics/Collider.h"

namespace Zephrun {

DESCRIBE(Hoop, Component)

Hoop* Hoop::Spawn(const Hoop&, vxPrefabPool& pools, Object& parent) {
    Hoop* hoop = s_hoopPool.Spawn<Hoop>(pools, parent);
    // A reused hoop may still have its collider off.
    if (Collider* collider = hoop ? hoop->Get<Collider>() : nullptr) collider->SetEnabled(true);
    return hoop;
}

void Hoop::DeactivateCollider() {
    if (Collider* collider = Get<Collider>()) collider->SetEnabled(false);
    PlayUsedAnimation(Owner());
}

} // namespace Zephrun
