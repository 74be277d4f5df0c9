#pragma once

#include "core/objects/Visitable.h"
#include "core/pooling/vxPrefabPool.h"

namespace Zephrun {

// Opens a page of the tutorial as the runner passes. So far it does nothing.
class OverlayTrigger : public Component, public Visitable {
    REFLECTED
public:
    static OverlayTrigger* Spawn(const OverlayTrigger& source, vxPrefabPool& pools, Object& parent);
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
};

} // namespace Zephrun
