#include "presentation/tutorial/RewindCheckpoint.h"

#include "content/placeables/PlaceablePool.h"

namespace Zephrun {

DESCRIBE(RewindCheckpoint, Component)

RewindCheckpoint* RewindCheckpoint::Spawn(const RewindCheckpoint&, vxPrefabPool& pools, Object& parent) {
    static PlaceablePool pool("RewindCheckpoint");
    return pool.Spawn<RewindCheckpoint>(pools, parent);
}

} // namespace Zephrun
