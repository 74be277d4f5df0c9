#include "content/placeables/Splitter.h"

#include "content/placeables/Spawning.h"

namespace Zephrun {

DESCRIBE(Splitter, Component)

Splitter* Splitter::Spawn(const Splitter&, vxPrefabPool& pools, Object& parent) {
    return SpawnFromPool<Splitter>(pools, "Splitter", parent);
}

} // namespace Zephrun
