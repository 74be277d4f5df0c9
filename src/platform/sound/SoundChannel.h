#pragma once

#include "platform/sound/SoundClip.h"

namespace platform {

// Streams one clip to an OpenAL source. The channel belongs to its user from Start() until PlayOut() or
// FadeOut(), and is free again when its queue has run empty.
class SoundChannel {
public:
    struct Settings {
        float Volume = 1; // 0 to 1
        float Pitch = 1;  // 2 is an octave up and twice as fast
        bool IsLoop = false;
    };

    SoundChannel(); // needs a current OpenAL context
    ~SoundChannel();
    SoundChannel(const SoundChannel&) = delete;

    bool IsFree() const { return !m_clip; }
    // Whether the channel plays the same clip from the same frame on, at about the same pitch, and at least
    // as loudly.
    bool Covers(const SoundClip& clip, int64_t startFrame, const Settings& settings, float mixerGain) const;

    // `startFrame` is the frame in which the clip began, and `position` is where it is now, in seconds. The
    // channel follows `mixerGain`, which must outlive it.
    void Start(std::shared_ptr<const SoundClip> clip, int64_t startFrame, double position,
               const Settings& settings, const float& mixerGain);
    // Takes effect at the next Update(). A change of IsLoop does not affect what is already queued.
    void Adjust(const Settings& settings) { m_settings = settings; }
    // Lets the clip play to its end.
    void PlayOut();
    // Silences the clip within a few milliseconds, without a click.
    void FadeOut();

    // Call this every frame.
    void Update();

private:
    // Together the buffers hold two seconds at 32 kHz, so the music continues through a slow frame.
    static constexpr int BufferCount = 8;
    static constexpr std::size_t BufferFrames = 8192;

    bool HasMoreToQueue() const;
    void Refill();
    void QueueNextBuffer();
    std::size_t ReadStereo(std::span<int16_t> samples);
    void ApplySettings() const;

    unsigned m_source = 0;
    std::array<unsigned, BufferCount> m_buffers{}; // a ring
    int m_nextBuffer = 0;
    int m_queued = 0;

    std::shared_ptr<const SoundClip> m_clip;
    int64_t m_startFrame = 0;
    Settings m_settings;
    const float* m_mixerGain = nullptr;
    int64_t m_nextFrame = 0;
    bool m_needsFadeIn = false;
    bool m_hasUser = false;
};

} // namespace platform
