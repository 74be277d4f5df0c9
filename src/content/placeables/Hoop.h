#pragma once

#include "core/objects/Visitable.h"
#include "core/pooling/vxPrefabPool.h"

namespace Zephrun {

// Earns points for running through it. So far it only stands there.
class Hoop : public Component, public Visitable {
    REFLECTED
public:
    static Hoop* Spawn(const Hoop& source, vxPrefabPool& pools, Object& parent);
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
};

} // namespace Zephrun
