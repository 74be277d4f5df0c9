#pragma once

#include "platform/objects/Component.h"
#include "platform/sound/SoundVoice.h"

#include <list>
#include <optional>

namespace platform {

// Plays sounds for its object, and stops them when it is disabled.
// It ignores the game's time scale and pauses.
class AudioSource : public Component {
    REFLECTED
public:
    const std::shared_ptr<SoundClip>& Clip() const { return m_clip; }
    void SetClip(std::shared_ptr<SoundClip> clip); // stops the current clip
    float Volume() const { return m_volume; }
    void SetVolume(float volume) { m_volume = volume; } // 0 to 1
    float Pitch() const { return m_pitch; }
    void SetPitch(float pitch) { m_pitch = pitch; }
    bool IsLoop() const { return m_loop; }
    void SetLoop(bool loop) { m_loop = loop; }

    // Resumes if paused; otherwise restarts the clip.
    void Play();
    void Pause();
    void Stop();
    // Plays the clip once, without interrupting other sounds of this source.
    void PlayOneShot(std::shared_ptr<SoundClip> clip);
    bool IsPlaying() const;

protected:
    void OnFrame() override;
    void OnDisable() override;

private:
    void Adjust(SoundVoice& voice) const;
    void Advance(SoundVoice& voice) const;

    std::shared_ptr<SoundClip> m_clip;
    float m_volume = 1;
    float m_pitch = 1;
    bool m_loop = false;
    std::string m_mixerVolume = "sfxVolume";

    std::optional<SoundVoice> m_voice; // created by the first Play()
    std::list<SoundVoice> m_oneShots;
};

} // namespace platform
