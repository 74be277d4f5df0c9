#include "presentation/tutorial/OverlayTrigger.h"

#include "content/placeables/Spawning.h"

namespace Zephrun {

DESCRIBE(OverlayTrigger, Component)

OverlayTrigger* OverlayTrigger::Spawn(const OverlayTrigger&, vxPrefabPool& pools, Object& parent) {
    return SpawnFromPool<OverlayTrigger>(pools, "OverlayTrigger", parent);
}

} // namespace Zephrun
