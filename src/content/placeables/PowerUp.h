#pragma once

#include "core/objects/Visitable.h"
#include "core/pooling/vxPrefabPool.h"

namespace Zephrun {

// Gives the runner something for a while. So far it only lies there, as the kind that its template names.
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

    // None when chance has it so.
    static PowerUp* Spawn(const PowerUp& source, vxPrefabPool& pools, Object& parent, bool isMainTrack);

    Type m_powerUpType = Type::Grapplex;

    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
};

} // namespace Zephrun
