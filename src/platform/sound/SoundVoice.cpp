/*
 * Moves a clip's position along the caller's clock and treats an output channel as optional, so a
 * voice can be playing without one. Play, Resume and Advance look for a channel through
 * AcquireChannel, while Pause, Stop and PlayOut let go of it. Whenever the state is not Stopped,
 * m_clip is set, and AcquireChannel and Advance rely on that.
 */
#include "platform/sound/SoundVoice.h"

#include "platform/sound/SoundOutput.h"

namespace platform {

SoundVoice::SoundVoice(SoundOutput& output, const std::string& mixerVolume)
    : m_output(output), m_mixerGain(output.GainOf(mixerVolume)) {}

void SoundVoice::Play(std::shared_ptr<const SoundClip> clip) {
    Stop();
    if (!clip) return;
    m_clip = std::move(clip);
    m_state = State::Playing;
    m_startFrame = m_output.Frame();
    AcquireChannel();
    if (m_output.OnClipStarted) m_output.OnClipStarted(*m_clip);
}

void SoundVoice::Pause() {
    if (m_state != State::Playing) return;
    m_state = State::Paused;
    FadeOutChannel();
}

void SoundVoice::Resume() {
    if (m_state != State::Paused) return;
    m_state = State::Playing;
    AcquireChannel();
}

void SoundVoice::Stop() {
    FadeOutChannel();
    m_clip = nullptr;
    m_position = 0;
    m_state = State::Stopped;
}

void SoundVoice::PlayOut() {
    // Emptying m_channel first keeps the fade in Stop() from cutting this channel short.
    if (const auto channel = std::exchange(m_channel, {}).lock()) channel->PlayOut();
    Stop();
}

void SoundVoice::Advance(double seconds) {
    if (m_state != State::Playing) return;
    m_position += seconds * std::max(Settings.Pitch, 0.0f);
    if (const double length = m_clip->Length(); m_position >= length) {
        // The device is a little behind the clock.
        if (!Settings.IsLoop || length == 0) return PlayOut();
        // Keeps the overshoot: in a 2 s clip, 2.5 s becomes 0.5 s. A length of 0 must not get
        // here, because fmod would return NaN.
        m_position = std::fmod(m_position, length);
    }
    if (const auto channel = m_channel.lock())
        channel->Adjust(Settings);
    else
        AcquireChannel(); // the device may have opened, or the voice that covered this one may have stopped
}

void SoundVoice::AcquireChannel() {
    if (m_output.IsCovered(*m_clip, m_startFrame, Settings, m_mixerGain)) return;
    const std::shared_ptr<SoundChannel> channel = m_output.FindFreeChannel();
    if (channel) channel->Start(m_clip, m_startFrame, m_position, Settings, m_mixerGain);
    m_channel = channel;
}

void SoundVoice::FadeOutChannel() {
    if (const auto channel = std::exchange(m_channel, {}).lock()) channel->FadeOut();
}

} // namespace platform
