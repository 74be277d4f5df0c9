/*
 * Hands a page's clip to a shared manager that plays it as a one-shot; without a manager, a source
 * or a clip there is silence.
 */
#include "ui/widgets/UISoundEffect.h"

#include "platform/sound/AudioSource.h"
#include "platform/sound/SoundClip.h"

namespace Zephrun {

DESCRIBE(UISoundEffectManager, MonoSingleton<UISoundEffectManager>, m_audioSource)
DESCRIBE(UISoundEffect, Component, Play, m_audioClip, m_playOnAwake, m_playOnlyWhenActive)

void UISoundEffectManager::PlayAudioClip(std::shared_ptr<SoundClip> clip) {
    if (m_audioSource && clip) m_audioSource->PlayOneShot(std::move(clip));
}

void UISoundEffect::OnEnable() {
    if (m_playOnAwake) Play();
}

void UISoundEffect::Play() {
    // Play can also be called from outside, while this component is disabled.
    if (m_playOnlyWhenActive && !IsActiveAndEnabled()) return;
    if (UISoundEffectManager* manager = UISoundEffectManager::Instance()) manager->PlayAudioClip(m_audioClip);
}

} // namespace Zephrun
