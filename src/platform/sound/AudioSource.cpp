/*
 * Plays one restartable clip through a voice kept between calls, and each one-shot through a voice
 * of its own. Play() and OnLate() copy volume, pitch and loop to the kept voice. Stopping, pausing
 * and disabling reach only that voice, so one-shots play on.
 */
#include "platform/sound/AudioSource.h"

#include "platform/objects/Engine.h"
#include "platform/sound/SoundOutput.h"

namespace platform {

DESCRIBE(AudioSource, Component, clip, SetClip, m_clip, volume, pitch, loop, mixerVolume, Play, Pause, Stop)

void AudioSource::SetClip(std::shared_ptr<SoundClip> clip) {
    // Play() alone hands m_clip to the voice, so swapping it would not end the old clip.
    Stop();
    m_clip = std::move(clip);
}

void AudioSource::Play() {
    if (!IsActiveAndEnabled()) return;
    if (!m_voice) m_voice.emplace(Engine::State<SoundOutput>(), mixerVolume);
    m_voice->Settings = VoiceSettings();
    if (m_voice->IsPaused())
        m_voice->Resume();
    else
        m_voice->Play(m_clip);
}

void AudioSource::Pause() {
    if (m_voice) m_voice->Pause();
}

void AudioSource::Stop() {
    if (m_voice) m_voice->Stop();
}

void AudioSource::PlayOneShot(std::shared_ptr<SoundClip> clip) {
    if (!IsActiveAndEnabled()) return;
    SoundVoice voice(Engine::State<SoundOutput>(), mixerVolume);
    // IsLoop stays false, so a one-shot ends even when the source loops.
    voice.Settings = {.Volume = volume, .Pitch = pitch};
    voice.Play(std::move(clip));
    voice.PlayOut();
}

bool AudioSource::IsPlaying() const { return m_voice && m_voice->IsPlaying(); }

// Runs late, so that it applies the changes that components, routines and clips made in this frame.
void AudioSource::OnLate() {
    Component::OnLate();
    if (!m_voice) return;
    m_voice->Settings = VoiceSettings();
    m_voice->Advance(Time::UnscaledDelta());
}

void AudioSource::OnDisable() {
    Component::OnDisable();
    Stop();
}

} // namespace platform
