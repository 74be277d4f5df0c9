#pragma once

#include "platform/sound/SoundChannel.h"

#include <string>

namespace platform {

class SoundOutput;

// Plays one clip at a time. Its state follows the caller's clock, not the device, so the game behaves the
// same with and without sound. The output must outlive the voice.
// Several voices can start the same clip in one frame, for example when a dash breaks a row of crates. Only
// one is heard, because equal waves add up to several times the volume. If it stops, another takes over.
// Those that are at least a whole tone apart are a chord, such as rings that a magnet attracts, and all are
// heard.
class SoundVoice {
public:
    SoundVoice(SoundOutput& output, const std::string& mixerVolume);
    ~SoundVoice() { Stop(); }
    SoundVoice(const SoundVoice&) = delete;

    // Changes take effect at the next Advance().
    SoundChannel::Settings Settings;

    void Play(std::shared_ptr<const SoundClip> clip); // from the start
    void Pause();
    void Resume();
    void Stop();
    // Stops the voice, but lets its clip be heard to the end.
    void PlayOut();

    // Call this every frame with the elapsed real time.
    void Advance(double seconds);

    bool IsPlaying() const { return m_state == State::Playing; }
    bool IsPaused() const { return m_state == State::Paused; }

private:
    enum class State { Stopped, Playing, Paused };

    void AcquireChannel();
    void FadeOutChannel();

    SoundOutput& m_output;
    const float& m_mixerGain;
    std::shared_ptr<const SoundClip> m_clip;
    State m_state = State::Stopped;
    std::weak_ptr<SoundChannel> m_channel; // none while the clip plays silently
    int64_t m_startFrame = 0;
    double m_position = 0; // in seconds
};

} // namespace platform
