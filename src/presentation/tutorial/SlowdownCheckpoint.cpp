#include "presentation/tutorial/SlowdownCheckpoint.h"

#include "content/placeables/Spawning.h"

namespace Zephrun {

DESCRIBE(SlowdownCheckpoint, Component)

SlowdownCheckpoint* SlowdownCheckpoint::Spawn(const SlowdownCheckpoint&, vxPrefabPool& pools,
                                              Object& parent) {
    return SpawnFromPool<SlowdownCheckpoint>(pools, "SlowdownCheckpoint", parent);
}

} // namespace Zephrun
