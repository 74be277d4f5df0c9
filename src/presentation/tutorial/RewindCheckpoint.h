#pragma once

#include "core/objects/Visitable.h"
#include "core/pooling/vxPrefabPool.h"

namespace Zephrun {

// From here the tutorial is tried again. So far it does nothing.
class RewindCheckpoint : public Component, public Visitable {
    REFLECTED
public:
    static RewindCheckpoint* Spawn(const RewindCheckpoint& source, vxPrefabPool& pools, Object& parent);
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
};

} // namespace Zephrun
