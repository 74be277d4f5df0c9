#pragma once

#include "core/objects/Visitable.h"
#include "core/pooling/vxPrefabPool.h"

namespace Zephrun {

// A pad that boosts the runner's speed on contact.
// PENDING: Dashpad, TrackCollisionController. It only spawns; the boost and its one-use collider are missing.
class Dashpad : public Component, public Visitable {
    REFLECTED
public:
    static Dashpad* Spawn(const Dashpad& source, vxPrefabPool& pools, Object& parent);
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
};

} // namespace Zephrun
