#include "presentation/tutorial/OverlayTrigger.h"

#include "content/placeables/PlaceablePool.h"

namespace Zephrun {

DESCRIBE(OverlayTrigger, Component)

OverlayTrigger* OverlayTrigger::Spawn(const OverlayTrigger&, vxPrefabPool& pools, Object& parent) {
    static PlaceablePool pool("OverlayTrigger");
    return pool.Spawn<OverlayTrigger>(pools, parent);
}

} // namespace Zephrun
