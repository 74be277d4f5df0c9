#include "presentation/boss/SMBMineFiring.h"

#include "presentation/boss/BossLoader.h"
#include "presentation/boss/BossVorbekWeaponController.h"

namespace Zephrun {

DESCRIBE(SMBMineFiring, StateBehaviour)

void SMBMineFiring::OnStateExit() {
    const BossController* boss = BossLoader::CurrentBoss();
    if (boss && boss->VorbekWeaponController()) boss->VorbekWeaponController()->FirePrimedMine();
}

} // namespace Zephrun
