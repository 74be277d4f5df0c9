#pragma once

#include "core/objects/Visitable.h"
#include "core/pooling/vxPrefabPool.h"

namespace Zephrun {

// Pushes the runner into a randomly chosen lane.
// PENDING: Splitter, TrackCollisionController. It only spawns; it chooses no lane and pushes nothing.
class Splitter : public Component, public Visitable {
    REFLECTED
public:
    static Splitter* Spawn(const Splitter& source, vxPrefabPool& pools, Object& parent);
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
};

} // namespace Zephrun
