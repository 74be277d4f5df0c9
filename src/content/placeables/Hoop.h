#pragma once

#include "core/objects/Visitable.h"
#include "core/pooling/vxPrefabPool.h"

namespace Zephrun {

// A hoop that awards points when the runner passes through it.
// PENDING: Hoop, TrackCollisionController. It only spawns; passing through has no effect.
class Hoop : public Component, public Visitable {
    REFLECTED
public:
    static Hoop* Spawn(const Hoop& source, vxPrefabPool& pools, Object& parent);
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
};

} // namespace Zephrun
