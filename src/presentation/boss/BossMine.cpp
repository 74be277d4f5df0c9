#include "presentation/boss/BossMine.h"

#include "content/placeables/Spawning.h"

namespace Zephrun {

DESCRIBE(BossMine, Component)

BossMine* BossMine::Spawn(const BossMine&, vxPrefabPool& pools, Object& parent) {
    return SpawnFromPool<BossMine>(pools, "BossMine", parent);
}

} // namespace Zephrun
