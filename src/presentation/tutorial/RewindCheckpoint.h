#pragma once

#include "core/objects/Visitable.h"
#include "core/pooling/vxPrefabPool.h"

namespace Zephrun {

// The point from which the player retries a failed tutorial step.
// PENDING: RewindCheckpoint. It only spawns; it never rewinds.
class RewindCheckpoint : public Component, public Visitable {
    REFLECTED
public:
    static RewindCheckpoint* Spawn(const RewindCheckpoint& source, vxPrefabPool& pools, Object& parent);
    void OnPlayerEnter() {}
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
};

} // namespace Zephrun
