/*
 * Spawns a reference from its pool and keeps its TrackObject component at hand. When the pool
 * yields nothing, the caller gets null.
 */
#include "content/placeables/Reference.h"

namespace Zephrun {

DESCRIBE(Reference, Component)

Reference* Reference::Spawn(const Reference& source, vxPrefabPool& pools, Object& parent,
                            TrackSection& section) {
    Reference* reference = s_referencePool.Spawn(pools, parent, source, section);
    if (reference) reference->m_trackObject = reference->Get<Zephrun::TrackObject>();
    return reference;
}

} // namespace Zephrun
