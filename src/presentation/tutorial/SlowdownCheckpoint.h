#pragma once

#include "core/objects/Visitable.h"
#include "core/pooling/vxPrefabPool.h"

namespace Zephrun {

// Slows the game down until the player makes the move that the tutorial teaches.
// PENDING: SlowdownCheckpoint. It only spawns; it never slows the game.
class SlowdownCheckpoint : public Component, public Visitable {
    REFLECTED
public:
    static SlowdownCheckpoint* Spawn(const SlowdownCheckpoint& source, vxPrefabPool& pools, Object& parent);
    void OnPlayerEnter() {}
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
};

} // namespace Zephrun
