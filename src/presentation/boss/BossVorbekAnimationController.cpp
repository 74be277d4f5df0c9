#include "presentation/boss/BossVorbekAnimationController.h"

namespace Zephrun {

DESCRIBE(BossVorbekAnimationController, Component, m_animator, m_maxTakeHitVariants, TriggerOutro,
         TriggerFire, TriggerIntro)

void BossVorbekAnimationController::TriggerTakeHit(int32_t randomValue) {
    if (m_animator)
        m_animator->SetInteger(Animator::Hash("OnTakeHitIndex"), randomValue % m_maxTakeHitVariants);
    SetTrigger(Animator::Hash("OnTakeHit"));
}

} // namespace Zephrun
