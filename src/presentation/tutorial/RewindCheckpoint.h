#pragma once

#include "core/objects/Visitable.h"
#include "core/pooling/vxPrefabPool.h"

namespace Zephrun {

// Marks a place in a tutorial section. The runner's contact has no effect.
class RewindCheckpoint : public Component, public Visitable {
    REFLECTED
public:
    static RewindCheckpoint* Spawn(const RewindCheckpoint& source, vxPrefabPool& pools, Object& parent);
    void OnPlayerEnter() {}
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
};

} // namespace Zephrun
