#pragma once

#include "content/placeables/PlaceablePool.h"
#include "core/objects/Visitable.h"

namespace Zephrun {

// A hoop that awards points whenever the runner passes through it.
class Hoop : public Component, public Visitable {
    REFLECTED
public:
    static Hoop* Spawn(const Hoop& source, vxPrefabPool& pools, Object& parent);
    // Called on the runner's contact. It only animates the hoop.
    void PlayReaction();

    void Accept(Visitor& visitor) override { visitor.Visit(*this); }

private:
    static inline PlaceablePool s_hoopPool{"ObjectHoop"};
};

} // namespace Zephrun
