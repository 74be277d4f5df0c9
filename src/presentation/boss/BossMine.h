#pragma once

#include "core/objects/Visitable.h"
#include "core/pooling/vxPrefabPool.h"

namespace Zephrun {

// Marks where a boss lays a mine.
// PENDING: BossMine, BossMineController. It only spawns; no boss uses the marker.
class BossMine : public Component, public Visitable {
    REFLECTED
public:
    static BossMine* Spawn(const BossMine& source, vxPrefabPool& pools, Object& parent);
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
};

} // namespace Zephrun
