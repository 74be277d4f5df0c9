#include "presentation/boss/BossMine.h"

#include "content/placeables/PlaceablePool.h"

namespace Zephrun {

DESCRIBE(BossMine, Component)

BossMine* BossMine::Spawn(const BossMine&, vxPrefabPool& pools, Object& parent) {
    static PlaceablePool pool("BossMine");
    return pool.Spawn<BossMine>(pools, parent);
}

} // namespace Zephrun
