#pragma once

#include "core/Platform.h"

namespace platform {
class SoundClip;
}

namespace Zephrun {

class BossMine;
class BossMovementController;
class BossVorbekBehaviour;
class BossVorbekEffectsController;
class BossVorbekWeaponController;
class SpeedDescriptor;
class TrackGeneratorTemplates;

// The root of a boss, through which other subsystems reach its parts.
class BossController : public Component {
    REFLECTED
public:
    void Initialise(bool startBehaviour);

    // These are null before Initialise().
    BossVorbekBehaviour* VorbekBehaviour() const;
    BossVorbekWeaponController* VorbekWeaponController() const;
    BossMovementController* MovementController() const;
    BossVorbekEffectsController* EffectsController() const;

    // Returns null if the boss leaves the run's speed ladder alone.
    SpeedDescriptor* GetSpeedDescriptor() const;
    TrackGeneratorTemplates* GetBossTemplates() const;
    // Replaces the zone's tune while the boss is loaded.
    const std::shared_ptr<SoundClip>& Music() const { return m_music; }

    void AddMinePosition(BossMine& marker);
    void RemoveMinePosition(BossMine& marker);
    void FizzleMineOf(const BossMine& marker);

private:
    Ref<BossVorbekBehaviour> m_vorbekBoss;
    std::shared_ptr<SoundClip> m_music;
};

} // namespace Zephrun
