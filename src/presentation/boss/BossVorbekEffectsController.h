#pragma once

#include "presentation/boss/BossEffectsReferences.h"

namespace platform {
class SoundClip;
}

namespace Zephrun {

// Plays Vorbek's sounds and particle effects.
class BossVorbekEffectsController : public Component {
    REFLECTED
public:
    using EffectsReferences = BossEffectsReferences;

    void TriggerFiringEffects() { m_mineFiringEffects.Play(); }
    void TriggerTakeHit() { m_bossTakesHitEffects.Play(); }
    void TriggerPlayerTakesHit() { m_playerTakesHitEffects.Play(); }
    void TriggerIntroStartEffects() { m_onIntroStartEffects.Play(); }
    void TriggerIntroEffects() { m_introEffects.Play(); }
    void TriggerOutroEffects() { m_outroEffects.Play(); }
    // Does not interrupt the source's other sounds.
    void PlayAudioFromAnimationStateMachine(std::shared_ptr<SoundClip> clip);

private:
    EffectsReferences m_mineFiringEffects;
    EffectsReferences m_bossTakesHitEffects;
    EffectsReferences m_playerTakesHitEffects;
    EffectsReferences m_onIntroStartEffects;
    EffectsReferences m_introEffects;
    EffectsReferences m_outroEffects;
    Ref<AudioSource> m_animationDriveSFXSource;
};

} // namespace Zephrun
