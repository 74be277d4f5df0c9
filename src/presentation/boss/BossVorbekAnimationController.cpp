#include "presentation/boss/BossVorbekAnimationController.h"

namespace Zephrun {

DESCRIBE(BossVorbekAnimationController, Component, m_animator, m_temper, m_maxTakeHitVariants, TriggerOutro,
         TriggerFire, TriggerIntro)

void BossVorbekAnimationController::TriggerTakeHit(int32_t randomValue) {
    if (m_animator)
        m_animator->SetInteger(Animator::Hash("OnTakeHitIndex"), randomValue % m_maxTakeHitVariants);
    SetTrigger(Animator::Hash("OnTakeHit"));
    if (!m_temper) return;
    m_temper->SetInteger(Animator::Hash("Hits"), ++m_hits);
    m_temper->SetTrigger(Animator::Hash("OnTakeHit"));
}

} // namespace Zephrun
