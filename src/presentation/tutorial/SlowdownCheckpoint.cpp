#include "presentation/tutorial/SlowdownCheckpoint.h"

#include "content/placeables/PlaceablePool.h"

namespace Zephrun {

DESCRIBE(SlowdownCheckpoint, Component)

SlowdownCheckpoint* SlowdownCheckpoint::Spawn(const SlowdownCheckpoint&, vxPrefabPool& pools,
                                              Object& parent) {
    static PlaceablePool pool("SlowdownCheckpoint");
    return pool.Spawn<SlowdownCheckpoint>(pools, parent);
}

} // namespace Zephrun
