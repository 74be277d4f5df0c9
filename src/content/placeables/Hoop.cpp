#include "content/placeables/Hoop.h"

#include "content/placeables/Reaction.h"

namespace Zephrun {

DESCRIBE(Hoop, Component)

Hoop* Hoop::Spawn(const Hoop&, vxPrefabPool& pools, Object& parent) {
    return s_hoopPool.Spawn<Hoop>(pools, parent);
}

void Hoop::PlayReaction() { PlayUsedAnimation(Owner()); }

} // namespace Zephrun
