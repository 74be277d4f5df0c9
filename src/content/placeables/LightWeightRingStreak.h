#pragma once

#include "core/objects/Visitable.h"
#include "core/pooling/vxPrefabPool.h"

namespace Zephrun {

class TrackObject;
class TrackSection;

// A row of rings or orbs along a lane.
// PENDING: LightWeightRingStreak, Ring. It only spawns; it holds no rings to draw or collect.
class LightWeightRingStreak : public Component, public Visitable {
    REFLECTED
public:
    static LightWeightRingStreak* Spawn(const LightWeightRingStreak& source, vxPrefabPool& pools,
                                        Object& parent, TrackSection& section);
    // Moves the streaks of a new segment into the segment's section.
    // PENDING: LightWeightRingStreak. The streaks stay on their segment.
    static void FixUp(const std::vector<Ref<TrackObject>>& /*trackObjects*/, TrackSection& /*section*/) {}
    // PENDING: LightWeightRingStreak. Places no rings.
    static void UpdateRingPositions(TrackSection& /*section*/) {}
    // PENDING: LightWeightRingStreak. Releases no rings.
    static void Despawn(LightWeightRingStreak& /*streak*/, vxPrefabPool& /*pools*/) {}

    // PENDING: LightWeightRingStreak. Always 0.
    int GetNumOfActiveRings() const { return 0; }
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
};

} // namespace Zephrun
