#include "content/placeables/Hoop.h"

#include "content/placeables/Spawning.h"

namespace Zephrun {

DESCRIBE(Hoop, Component)

Hoop* Hoop::Spawn(const Hoop&, vxPrefabPool& pools, Object& parent) {
    return SpawnFromPool<Hoop>(pools, "ObjectHoop", parent);
}

} // namespace Zephrun
