#pragma once

#include "platform/sound/SoundClip.h"

#include <string>

namespace platform {

class SoundOutput;

// Plays one clip at a time. The output must outlive the voice.
class SoundVoice {
public:
    SoundVoice(SoundOutput& output, const std::string& mixerVolume);
    ~SoundVoice() { Stop(); }
    SoundVoice(const SoundVoice&) = delete;

    // Changes take effect at the next Advance().
    float Volume = 1;
    float Pitch = 1; // 2 is an octave up and twice as fast
    bool IsLoop = false;

    void Play(std::shared_ptr<const SoundClip> clip); // from the start
    void Pause();
    void Resume();
    void Stop();

    // Call this every frame with the elapsed real time.
    void Advance(double seconds);

    bool IsPlaying() const { return m_state == State::Playing; }
    bool IsPaused() const { return m_state == State::Paused; }

private:
    enum class State { Stopped, Playing, Paused };

    void AcquireSource();
    void ApplySettings();

    SoundOutput& m_output;
    const float& m_mixerGain;
    std::shared_ptr<const SoundClip> m_clip;
    State m_state = State::Stopped;
    std::shared_ptr<SoundDevice> m_device; // null if the clip plays silently
    unsigned m_source = 0;                 // the OpenAL source
    double m_position = 0;                 // in seconds; used only for silent playback
};

} // namespace platform
