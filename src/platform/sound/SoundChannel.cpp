#include "platform/sound/SoundChannel.h"

#include <AL/al.h>
#include <AL/alext.h>

namespace platform {
namespace {

constexpr int stereoChannels = 2;
constexpr float lowestPitch = 0.05f; // at pitch 0 a queue would never run empty

void FadeInStereo(std::span<int16_t> samples) {
    constexpr int fadeFrames = 256;
    for (int i = 0; i < std::min<int>(samples.size(), fadeFrames * stereoChannels); ++i)
        samples[i] = static_cast<int16_t>(samples[i] * (i / stereoChannels) / fadeFrames);
}

} // namespace

SoundChannel::SoundChannel() {
    alGenSources(1, &m_source);
    alGenBuffers(BufferCount, m_buffers.data());
    alSourcei(m_source, AL_DIRECT_CHANNELS_SOFT, AL_TRUE); // left to left and right to right, unchanged
}

SoundChannel::~SoundChannel() {
    alDeleteSources(1, &m_source);
    alDeleteBuffers(BufferCount, m_buffers.data());
}

void SoundChannel::Start(std::shared_ptr<const SoundClip> clip, int64_t startFrame, double position,
                         const Settings& settings, const float& mixerGain) {
    m_clip = std::move(clip);
    m_startFrame = startFrame;
    m_settings = settings;
    m_mixerGain = &mixerGain;
    m_nextFrame = static_cast<int64_t>(position * m_clip->FramesPerSecond());
    m_needsFadeIn = m_nextFrame > 0; // a start in the middle of a wave would click
    m_hasUser = true;
    Update();
}

bool SoundChannel::Covers(const SoundClip& clip, int64_t startFrame, const Settings& settings,
                          float mixerGain) const {
    constexpr float wholeTone = 1.12f;
    return m_clip.get() == &clip && m_startFrame == startFrame &&
           settings.Pitch < m_settings.Pitch * wholeTone && m_settings.Pitch < settings.Pitch * wholeTone &&
           settings.Volume * mixerGain <= m_settings.Volume * *m_mixerGain;
}

void SoundChannel::PlayOut() {
    m_settings.IsLoop = false;
    m_hasUser = false;
}

// OpenAL cuts a stopped source off, but it ramps a change of gain. So the rest of the queue plays silently.
void SoundChannel::FadeOut() {
    PlayOut();
    m_nextFrame = m_clip->FrameCount();
    m_settings.Volume = 0;
    ApplySettings();
}

void SoundChannel::Update() {
    if (IsFree()) return;
    ApplySettings();
    Refill();
    if (!m_hasUser && m_queued == 0) m_clip = nullptr;
}

bool SoundChannel::HasMoreToQueue() const {
    return m_nextFrame < m_clip->FrameCount() || (m_settings.IsLoop && m_clip->FrameCount() > 0);
}

void SoundChannel::Refill() {
    // The state is read first. A source that stops after that is restarted in the next frame; restarting it
    // now could repeat a buffer.
    ALint state = 0;
    ALint played = 0;
    alGetSourcei(m_source, AL_SOURCE_STATE, &state);
    alGetSourcei(m_source, AL_BUFFERS_PROCESSED, &played);
    std::array<ALuint, BufferCount> unqueued;
    if (played > 0) alSourceUnqueueBuffers(m_source, played, unqueued.data());
    m_queued -= played;

    while (m_queued < BufferCount && HasMoreToQueue()) QueueNextBuffer();
    if (state != AL_PLAYING && m_queued > 0) alSourcePlay(m_source);
}

void SoundChannel::QueueNextBuffer() {
    std::array<int16_t, BufferFrames * stereoChannels> samples;
    std::size_t count = 0;
    while (count < samples.size() && HasMoreToQueue()) count += ReadStereo(std::span(samples).subspan(count));
    if (std::exchange(m_needsFadeIn, false)) FadeInStereo(std::span(samples).first(count));

    const ALuint buffer = m_buffers[m_nextBuffer];
    alBufferData(buffer, AL_FORMAT_STEREO16, samples.data(), static_cast<ALsizei>(count * sizeof(int16_t)),
                 m_clip->FramesPerSecond());
    alSourceQueueBuffers(m_source, 1, &buffer);
    m_nextBuffer = (m_nextBuffer + 1) % BufferCount;
    ++m_queued;
}

// Reads up to the end of the clip, and returns the number of samples. A mono clip goes to both sides, because
// OpenAL's panning would make it quieter than a stereo clip.
std::size_t SoundChannel::ReadStereo(std::span<int16_t> samples) {
    if (m_nextFrame >= m_clip->FrameCount()) m_nextFrame = 0;
    const std::size_t frames =
        std::min<std::size_t>(samples.size() / stereoChannels, m_clip->FrameCount() - m_nextFrame);
    m_clip->Read(m_nextFrame, samples.first(frames * m_clip->Channels()));
    m_nextFrame += frames;
    if (m_clip->Channels() == 1) {
        for (std::size_t i = frames; i-- > 0;) samples[2 * i] = samples[2 * i + 1] = samples[i];
    }
    return frames * stereoChannels;
}

void SoundChannel::ApplySettings() const {
    alSourcef(m_source, AL_GAIN, std::clamp(m_settings.Volume, 0.0f, 1.0f) * *m_mixerGain);
    alSourcef(m_source, AL_PITCH, std::max(m_settings.Pitch, lowestPitch));
}

} // namespace platform
