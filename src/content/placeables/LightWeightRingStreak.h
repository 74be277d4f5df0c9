#pragma once

#include "core/objects/Visitable.h"
#include "core/pooling/vxPrefabPool.h"

namespace Zephrun {

class TrackObject;
class TrackSection;

// A row of rings, or of orbs, along a lane. So far it has none.
class LightWeightRingStreak : public Component, public Visitable {
    REFLECTED
public:
    static LightWeightRingStreak* Spawn(const LightWeightRingStreak& source, vxPrefabPool& pools,
                                        Object& parent, TrackSection& section);
    // Will move the streaks of a new segment into its section.
    static void FixUp(const std::vector<Ref<TrackObject>>& /*trackObjects*/, TrackSection& /*section*/) {}
    static void UpdateRingPositions(TrackSection& /*section*/) {}
    static void Despawn(LightWeightRingStreak& /*streak*/, vxPrefabPool& /*pools*/) {}

    int GetNumOfActiveRings() const { return 0; }
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
};

} // namespace Zephrun
