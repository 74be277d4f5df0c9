#include "presentation/tutorial/RewindCheckpoint.h"

#include "content/placeables/Spawning.h"

namespace Zephrun {

DESCRIBE(RewindCheckpoint, Component)

RewindCheckpoint* RewindCheckpoint::Spawn(const RewindCheckpoint&, vxPrefabPool& pools, Object& parent) {
    return SpawnFromPool<RewindCheckpoint>(pools, "RewindCheckpoint", parent);
}

} // namespace Zephrun
