#include "content/placeables/Reference.h"

#include "content/placeables/Spawning.h"
#include "track/segments/TrackObject.h"

namespace Zephrun {

DESCRIBE(Reference, Component)

Reference* Reference::Spawn(const Reference& source, vxPrefabPool& pools, Object& parent,
                            TrackSection& section) {
    return SpawnFromPool<Reference>(pools, "Reference", parent, source, section);
}

} // namespace Zephrun
