#include "presentation/boss/BossVorbekEffectsController.h"

#include "platform/sound/AudioSource.h"
#include "shell/settings/GlobalSettings.h"

namespace Zephrun {

DESCRIBE(BossVorbekEffectsController, Component, m_mineFiringEffects, m_bossTakesHitEffects,
         m_playerTakesHitEffects, m_onIntroStartEffects, m_introEffects, m_outroEffects,
         m_animationDriveSFXSource, TriggerIntroEffects, TriggerOutroEffects)

void BossVorbekEffectsController::PlayAudioFromAnimationStateMachine(std::shared_ptr<SoundClip> clip) {
    if (!clip || !m_animationDriveSFXSource) return;
    m_animationDriveSFXSource->volume = GlobalSettings::CurrentSfxVolume();
    m_animationDriveSFXSource->PlayOneShot(std::move(clip));
}

} // namespace Zephrun
