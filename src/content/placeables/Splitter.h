#pragma once

#include "core/objects/Visitable.h"
#include "core/pooling/vxPrefabPool.h"

namespace Zephrun {

// Pushes the runner into the lane that it has drawn. So far it only stands there.
class Splitter : public Component, public Visitable {
    REFLECTED
public:
    static Splitter* Spawn(const Splitter& source, vxPrefabPool& pools, Object& parent);
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
};

} // namespace Zephrun
