#pragma once

#include "core/objects/Visitable.h"
#include "core/pooling/vxPrefabPool.h"

namespace Zephrun {

class TrackSection;

// Keeps a place of a section, so that others can point at it.
class Reference : public Component, public Visitable {
    REFLECTED
public:
    static Reference* Spawn(const Reference& source, vxPrefabPool& pools, Object& parent,
                            TrackSection& section);
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
};

} // namespace Zephrun
