#include "presentation/boss/BossController.h"

#include "core/motion/SpeedDescriptor.h"
#include "platform/sound/SoundClip.h"
#include "presentation/boss/BossVorbekBehaviour.h"
#include "presentation/boss/BossVorbekWeaponController.h"
#include "track/supply/TrackGeneratorTemplates.h"

namespace Zephrun {

DESCRIBE(BossController, Component, m_music)

void BossController::Initialise(bool startBehaviour) {
    m_vorbekBoss = Get<BossVorbekBehaviour>();
    if (startBehaviour && m_vorbekBoss) m_vorbekBoss->StartBehaviour();
}

BossVorbekBehaviour* BossController::VorbekBehaviour() const { return m_vorbekBoss.Get(); }

BossVorbekWeaponController* BossController::VorbekWeaponController() const {
    return m_vorbekBoss ? m_vorbekBoss->WeaponController() : nullptr;
}

BossMovementController* BossController::MovementController() const {
    return m_vorbekBoss ? m_vorbekBoss->MovementController() : nullptr;
}

BossVorbekEffectsController* BossController::EffectsController() const {
    return m_vorbekBoss ? m_vorbekBoss->EffectsController() : nullptr;
}

SpeedDescriptor* BossController::GetSpeedDescriptor() const { return Get<SpeedDescriptor>(); }

TrackGeneratorTemplates* BossController::GetBossTemplates() const { return Get<TrackGeneratorTemplates>(); }

void BossController::AddMinePosition(BossMine& marker) {
    if (BossVorbekWeaponController* weapon = VorbekWeaponController()) weapon->AddMinePosition(marker);
}

void BossController::RemoveMinePosition(BossMine& marker) {
    if (BossVorbekWeaponController* weapon = VorbekWeaponController()) weapon->RemoveMinePosition(marker);
}

void BossController::FizzleMineOf(const BossMine& marker) {
    if (BossVorbekWeaponController* weapon = VorbekWeaponController()) weapon->FizzleMineOf(marker);
}

} // namespace Zephrun
