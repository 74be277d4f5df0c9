#include "content/placeables/Dashpad.h"

#include "content/placeables/Spawning.h"

namespace Zephrun {

DESCRIBE(Dashpad, Component)

Dashpad* Dashpad::Spawn(const Dashpad&, vxPrefabPool& pools, Object& parent) {
    return SpawnFromPool<Dashpad>(pools, "Dashpad", parent);
}

} // namespace Zephrun
