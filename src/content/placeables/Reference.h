#pragma once

#include "core/objects/Visitable.h"
#include "core/pooling/vxPrefabPool.h"

namespace Zephrun {

class TrackSection;

// Marks a position in a section, so that other placeables can refer to it.
class Reference : public Component, public Visitable {
    REFLECTED
public:
    static Reference* Spawn(const Reference& source, vxPrefabPool& pools, Object& parent,
                            TrackSection& section);
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
};

} // namespace Zephrun
