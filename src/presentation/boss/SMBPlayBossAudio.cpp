#include "presentation/boss/SMBPlayBossAudio.h"

#include "platform/sound/SoundClip.h"
#include "presentation/boss/BossLoader.h"
#include "presentation/boss/BossVorbekEffectsController.h"

namespace Zephrun {

DESCRIBE(SMBPlayBossAudio, StateBehaviour, m_playOnEnterAudioClip, m_playOnExitAudioClip)

void SMBPlayBossAudio::Play(const std::shared_ptr<SoundClip>& clip) {
    const BossController* boss = clip ? BossLoader::CurrentBoss() : nullptr;
    if (boss && boss->EffectsController())
        boss->EffectsController()->PlayAudioFromAnimationStateMachine(clip);
}

} // namespace Zephrun
