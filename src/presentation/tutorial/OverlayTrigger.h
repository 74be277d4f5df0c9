#pragma once

#include "core/objects/Visitable.h"
#include "core/pooling/vxPrefabPool.h"

namespace Zephrun {

// Opens a tutorial overlay when the runner passes.
// PENDING: OverlayTrigger. It only spawns; it opens nothing.
class OverlayTrigger : public Component, public Visitable {
    REFLECTED
public:
    static OverlayTrigger* Spawn(const OverlayTrigger& source, vxPrefabPool& pools, Object& parent);
    void Trigger() {}
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
};

} // namespace Zephrun
