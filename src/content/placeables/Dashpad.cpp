/*
 * Hands out pooled pads with their collider on, and switches it off after use so that the pad
 * stays inert until its next spawn.
 */
#include "content/placeables/Dashpad.h"

#include "content/placeables/UsedAnimation.h"

namespace Zephrun {

DESCRIBE(Dashpad, Component)

void Dashpad::OnCreate() { m_collider = Get<Collider>(); }

Dashpad* Dashpad::Spawn(const Dashpad&, vxPrefabPool& pools, Object& parent) {
    Dashpad* pad = s_dashpadPool.Spawn<Dashpad>(pools, parent);
    // A reused pad may still have its collider off from its last use.
    if (pad && pad->m_collider) pad->m_collider->SetEnabled(true);
    return pad;
}

void Dashpad::DeactivateCollider() {
    if (m_collider) m_collider->SetEnabled(false);
    PlayUsedAnimation(Owner());
}

} // namespace Zephrun
