/*
 * Takes a splitter from its pool and draws its lane anew, because a reused instance still holds
 * the lane of its previous use.
 */
#include "content/placeables/Splitter.h"

#include "platform/objects/Random.h"

namespace Zephrun {

DESCRIBE(Splitter, Component)

Splitter* Splitter::Spawn(const Splitter&, vxPrefabPool& pools, Object& parent) {
    Splitter* splitter = s_splitterPool.Spawn<Splitter>(pools, parent);
    if (!splitter) return nullptr;
    splitter->SetLaneToGo(Random::Range(0, 2) == 1 ? TrackPiece::Lane::Right : TrackPiece::Lane::Left);
    return splitter;
}

} // namespace Zephrun
