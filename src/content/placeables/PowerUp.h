#pragma once

#include "core/objects/Visitable.h"
#include "core/pooling/vxPrefabPool.h"

namespace Zephrun {

// A pick-up that grants the runner a temporary ability or a bundle of rings.
// PENDING: PowerUp, TrackCollisionController. It only spawns; it cannot be collected.
class PowerUp : public Component, public Visitable {
    REFLECTED
public:
    enum class Type {
        Grapplex = 0,
        Magnet = 1,
        SmashMode = 2,
        Shield = 3,
        RingsSmall = 4,
        RingsLarge = 5,
        RandomPowerUp = 6,
        RandomKRRorRingBundles = 7,
        OrbMagnet = 8,
        ScoreDoubler = 9,
        KorrinRing = 10
    };

    // Returns null when no power-up appears at this position.
    static PowerUp* Spawn(const PowerUp& source, vxPrefabPool& pools, Object& parent, bool isMainTrack);

    Type m_powerUpType = Type::Grapplex;

    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
};

} // namespace Zephrun
