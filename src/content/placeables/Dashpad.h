#pragma once

#include "core/objects/Visitable.h"
#include "core/pooling/vxPrefabPool.h"

namespace Zephrun {

// Speeds the runner up at a touch. So far it only lies there.
class Dashpad : public Component, public Visitable {
    REFLECTED
public:
    static Dashpad* Spawn(const Dashpad& source, vxPrefabPool& pools, Object& parent);
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
};

} // namespace Zephrun
