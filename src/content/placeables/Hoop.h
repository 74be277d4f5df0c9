#pragma once

#include "content/placeables/PlaceablePool.h"
#include "core/objects/Visitable.h"

namespace Zephrun {

// A hoop that awards points when the runner passes through it, once for each spawn.
class Hoop : public Component, public Visitable {
    REFLECTED
public:
    static Hoop* Spawn(const Hoop& source, vxPrefabPool& pools, Object& parent);
    // Called on the runner's contact, because a roll that starts or ends inside the hoop would be a second
    // contact. Also plays the hoop's reaction.
    void DeactivateCollider();

    void Accept(Visitor& visitor) override { visitor.Visit(*this); }

private:
    static inline PlaceablePool s_hoopPool{"ObjectHoop"};
};

} // namespace Zephrun
