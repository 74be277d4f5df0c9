#include "presentation/boss/BossEffectsReferences.h"

#include "platform/particles/ParticleSystem.h"
#include "platform/sound/AudioSource.h"
#include "shell/settings/GlobalSettings.h"

namespace Zephrun {

DESCRIBE_RECORD(BossEffectsReferences, m_soundEffect, m_particleEffect)

void BossEffectsReferences::Play() const {
    if (m_soundEffect) {
        m_soundEffect->volume = GlobalSettings::CurrentSfxVolume();
        m_soundEffect->Play();
    }
    if (m_particleEffect) m_particleEffect->Play();
}

} // namespace Zephrun
