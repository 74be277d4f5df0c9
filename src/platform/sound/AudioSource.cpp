#include "platform/sound/AudioSource.h"

#include "platform/objects/Engine.h"
#include "platform/sound/SoundOutput.h"

namespace platform {

DESCRIBE(AudioSource, Component, clip, SetClip, m_clip, volume, pitch, loop, mixerVolume, Play, Pause, Stop)

void AudioSource::SetClip(std::shared_ptr<SoundClip> clip) {
    Stop();
    m_clip = std::move(clip);
}

void AudioSource::Play() {
    if (!IsActiveAndEnabled()) return;
    if (!m_voice) m_voice.emplace(Engine::State<SoundOutput>(), mixerVolume);
    if (m_voice->IsPaused()) return m_voice->Resume();
    Adjust(*m_voice);
    m_voice->IsLoop = loop;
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
    SoundVoice& voice = m_oneShots.emplace_back(Engine::State<SoundOutput>(), mixerVolume);
    Adjust(voice);
    voice.Play(std::move(clip));
}

bool AudioSource::IsPlaying() const { return m_voice && m_voice->IsPlaying(); }

void AudioSource::OnFrame() {
    Component::OnFrame();
    if (m_voice) {
        m_voice->IsLoop = loop;
        Advance(*m_voice);
    }
    for (SoundVoice& voice : m_oneShots) Advance(voice);
    m_oneShots.remove_if([](const SoundVoice& voice) { return !voice.IsPlaying(); });
}

void AudioSource::OnDisable() {
    Component::OnDisable();
    Stop();
    m_oneShots.clear();
}

void AudioSource::Adjust(SoundVoice& voice) const {
    voice.Volume = volume;
    voice.Pitch = pitch;
}

void AudioSource::Advance(SoundVoice& voice) const {
    Adjust(voice);
    voice.Advance(Time::UnscaledDelta());
}

} // namespace platform
