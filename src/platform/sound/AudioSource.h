#pragma once

#include "platform/objects/Component.h"
#include "platform/sound/SoundVoice.h"

#include <optional>

namespace platform {

// Plays sounds for its object, and stops its clip when it is disabled.
// It ignores the game's time scale and pauses.
class AudioSource : public Component {
    REFLECTED
public:
    const std::shared_ptr<SoundClip>& clip() const { return m_clip; }
    void SetClip(std::shared_ptr<SoundClip> clip); // stops the current clip

    float volume = 1; // 0 to 1
    float pitch = 1;
    bool loop = false;
    std::string mixerVolume = "sfxVolume";

    // Resumes if paused; otherwise restarts the clip.
    void Play();
    void Pause();
    void Stop();
    // Plays the clip once and to its end, without interrupting other sounds of this source.
    void PlayOneShot(std::shared_ptr<SoundClip> clip);
    bool IsPlaying() const;

protected:
    void OnLate() override;
    void OnDisable() override;

private:
    SoundChannel::Settings VoiceSettings() const {
        return {.Volume = volume, .Pitch = pitch, .IsLoop = loop};
    }

    std::shared_ptr<SoundClip> m_clip;

    std::optional<SoundVoice> m_voice; // created by the first Play()
};

} // namespace platform
