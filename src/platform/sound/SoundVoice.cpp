#include "platform/sound/SoundVoice.h"

#include "platform/sound/SoundOutput.h"

#include <AL/al.h>

namespace platform {

SoundVoice::SoundVoice(SoundOutput& output, const std::string& mixerVolume)
    : m_output(output), m_mixerGain(output.GainOf(mixerVolume)) {}

void SoundVoice::Play(std::shared_ptr<const SoundClip> clip) {
    Stop();
    if (!clip) return;
    m_clip = std::move(clip);
    m_state = State::Playing;
    AcquireSource();
    if (!m_device) return;
    alSourcei(m_source, AL_BUFFER, static_cast<ALint>(m_clip->BufferOn(m_device)));
    ApplySettings();
    alSourcePlay(m_source);
}

void SoundVoice::Pause() {
    if (m_state != State::Playing) return;
    m_state = State::Paused;
    if (m_device) alSourcePause(m_source);
}

void SoundVoice::Resume() {
    if (m_state != State::Paused) return;
    m_state = State::Playing;
    if (m_device) alSourcePlay(m_source);
}

void SoundVoice::Stop() {
    if (m_device) alDeleteSources(1, &m_source);
    m_device = nullptr;
    m_clip = nullptr;
    m_position = 0;
    m_state = State::Stopped;
}

void SoundVoice::Advance(double seconds) {
    if (m_state != State::Playing) return;
    if (m_device) {
        ApplySettings();
        ALint state = 0;
        alGetSourcei(m_source, AL_SOURCE_STATE, &state);
        if (state == AL_STOPPED) Stop();
        return;
    }
    m_position += seconds * Pitch;
    if (m_position < m_clip->Length()) return;
    if (IsLoop) {
        m_position = std::fmod(m_position, m_clip->Length());
    } else {
        Stop();
    }
}

void SoundVoice::AcquireSource() {
    if (!m_output.Device()) return;
    alGetError();
    alGenSources(1, &m_source);
    if (alGetError() != AL_NO_ERROR) return; // the device has no free source
    m_device = m_output.Device();
    alSourcei(m_source, AL_SOURCE_RELATIVE, AL_TRUE);
}

void SoundVoice::ApplySettings() {
    alSourcef(m_source, AL_GAIN, std::clamp(Volume, 0.0f, 1.0f) * m_mixerGain);
    alSourcef(m_source, AL_PITCH, std::max(Pitch, 0.0f));
    alSourcei(m_source, AL_LOOPING, IsLoop);
}

} // namespace platform
