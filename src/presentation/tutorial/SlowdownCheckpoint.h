#pragma once

#include "core/objects/Visitable.h"
#include "core/pooling/vxPrefabPool.h"

namespace Zephrun {

// Slows the game down until the runner makes the move that the tutorial teaches. So far it does nothing.
class SlowdownCheckpoint : public Component, public Visitable {
    REFLECTED
public:
    static SlowdownCheckpoint* Spawn(const SlowdownCheckpoint& source, vxPrefabPool& pools, Object& parent);
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
};

} // namespace Zephrun
