#pragma once

#include "core/systems/MonoSingleton.h"

namespace platform {
class AudioSource;
class SoundClip;
} // namespace platform

namespace Zephrun {

// Plays the sounds of all pages on one audio source, so that a sound continues after its page has closed.
class UISoundEffectManager : public MonoSingleton<UISoundEffectManager> {
    REFLECTED
public:
    // Sounds may overlap.
    void PlayAudioClip(std::shared_ptr<SoundClip> clip);

private:
    Ref<AudioSource> m_audioSource;
};

// A one-shot sound of a page.
class UISoundEffect : public Component {
    REFLECTED
public:
    void Play();

protected:
    void OnEnable() override;

private:
    std::shared_ptr<SoundClip> m_audioClip;
    bool m_playOnAwake = false; // plays each time the component is enabled
    bool m_playOnlyWhenActive = false;
};

} // namespace Zephrun
