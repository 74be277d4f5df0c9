#pragma once

#include "platform/sound/SoundClip.h"

#include <string>

namespace platform {

class SoundOutput;

// One sound at a time on an output, which must outlive it.
class SoundVoice {
public:
    SoundVoice(SoundOutput& output, const std::string& mixerVolume);
    ~SoundVoice() { Stop(); }
    SoundVoice(const SoundVoice&) = delete;

    // Heard from the next Advance() on.
    float Volume = 1;
    float Pitch = 1; // 2 is an octave up and twice as fast
    bool IsLoop = false;

    void Play(std::shared_ptr<const SoundClip> clip); // from its beginning
    void Pause();
    void Resume();
    void Stop();

    // Every frame, with the real time since the last one.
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
    std::shared_ptr<SoundDevice> m_device; // none: the clip runs in silence
    unsigned m_source = 0;                 // on the device
    double m_position = 0;                 // in seconds of the clip, in silence only
};

} // namespace platform
