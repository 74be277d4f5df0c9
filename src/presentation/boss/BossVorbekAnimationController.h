#pragma once

#include "platform/animation/Animator.h"

namespace Zephrun {

// Sets the parameters of Vorbek's animator, which chooses the clips and decides when he fires. See
// data/animators/boss/vorbek.xml.
class BossVorbekAnimationController : public Component {
    REFLECTED
public:
    void TriggerOutro() { SetTrigger(Animator::Hash("OnOutroTaunt")); }
    // The value selects one of the reactions.
    void TriggerTakeHit(int32_t randomValue);
    void TriggerFire() { SetTrigger(Animator::Hash("OnFire")); }
    void TriggerIntro() { SetTrigger(Animator::Hash("OnIntro")); }
    void SetCanFire(bool canFire) { SetBool(Animator::Hash("CanFire"), canFire); }
    void SetCanFireMultiple(bool canFire) { SetBool(Animator::Hash("CanFireMultiple"), canFire); }

private:
    void SetTrigger(int32_t parameter) {
        if (m_animator) m_animator->SetTrigger(parameter);
    }
    void SetBool(int32_t parameter, bool value) {
        if (m_animator) m_animator->SetBool(parameter, value);
    }

    Ref<Animator> m_animator;
    int32_t m_maxTakeHitVariants = 4;
};

} // namespace Zephrun
