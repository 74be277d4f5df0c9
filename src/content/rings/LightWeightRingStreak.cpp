#include "content/rings/LightWeightRingStreak.h"

#include "content/placeables/Spawning.h"
#include "track/segments/TrackObject.h"

namespace Zephrun {

DESCRIBE(LightWeightRingStreak, Component)

LightWeightRingStreak* LightWeightRingStreak::Spawn(const LightWeightRingStreak& source, vxPrefabPool& pools,
                                                    Object& parent, TrackSection& section) {
    return SpawnFromPool<LightWeightRingStreak>(pools, "Ring Streak", parent, source, section);
}

} // namespace Zephrun
