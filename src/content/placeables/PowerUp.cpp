#include "content/placeables/PowerUp.h"

#include "content/placeables/Spawning.h"

DESCRIBE_ENUM(Zephrun::PowerUp::Type, Grapplex, Magnet, SmashMode, Shield, RingsSmall, RingsLarge,
              RandomPowerUp, RandomKRRorRingBundles, OrbMagnet, ScoreDoubler, KorrinRing)

namespace Zephrun {

DESCRIBE(PowerUp, Component, m_powerUpType)

PowerUp* PowerUp::Spawn(const PowerUp& source, vxPrefabPool& pools, Object& parent, bool /*isMainTrack*/) {
    // PENDING: PowerUpManager, PowerUp. The spawn chances, random types and each type's model are missing.
    PowerUp* powerUp = SpawnFromPool<PowerUp>(pools, "PowerUp", parent);
    if (powerUp) powerUp->m_powerUpType = source.m_powerUpType;
    return powerUp;
}

} // namespace Zephrun
