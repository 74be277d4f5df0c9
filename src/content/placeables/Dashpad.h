#pragma once

#include "content/placeables/PlaceablePool.h"
#include "core/objects/Visitable.h"
#include "platform/physics/Collider.h"

namespace Zephrun {

// A pad that boosts the runner's speed on contact, once for each spawn.
class Dashpad : public Component, public Visitable {
    REFLECTED
public:
    static Dashpad* Spawn(const Dashpad& source, vxPrefabPool& pools, Object& parent);
    // Called after the boost. Also plays the pad's reaction.
    void DeactivateCollider();

    void Accept(Visitor& visitor) override { visitor.Visit(*this); }

protected:
    void OnCreate() override;

private:
    static inline PlaceablePool s_dashpadPool{"Dashpad"};

    Ref<Collider> m_collider;
};

} // namespace Zephrun
