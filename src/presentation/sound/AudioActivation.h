#pragma once

#include "core/values/RangeProperty.h"

namespace platform {
class AudioSource;
class SoundClip;
} // namespace platform

namespace Zephrun {

class PlayerStateWriter;

// Plays the AudioSource of its object each time a trigger object becomes active. A looping sound stops when
// the trigger becomes inactive. The source's volume is the player's sound effect setting.
class AudioActivation : public Component {
    REFLECTED
public:
    static constexpr std::string_view Namespace = "Zephrun.Audio";
    static constexpr float BaseSemitoneValue = 1.05946f;

    enum class ClipChoice : int32_t { UseAudioSource = 0, Random = 1, Cycle = 2 };

    // Sent to all components of the object when one of them starts a sound on the source that they share.
    void PlayingAudio() { m_audioPlaying = false; }

protected:
    void OnPrepare() override { Subscribe(); }
    void OnCreate() override;
    void OnDisable() override;
    void OnDestroy() override;
    void OnFrame() override;

private:
    void Subscribe();
    void Event_EndRunning(PlayerStateWriter& writer, const std::string& reason);
    void FollowPause();
    void StartSound();
    void StopSound();
    void ChooseClip();

    Ref<Object> m_triggerObject;
    bool m_stopOnDisable = false; // also stops a sound that does not loop
    bool m_reactToPause = false;
    bool m_randomisePitch = false;
    RangeProperty m_semitoneOffsetRange{-12, 12};
    ClipChoice m_clipChoice = ClipChoice::UseAudioSource;
    std::vector<std::shared_ptr<SoundClip>> m_clipsToChooseFrom;

    int32_t m_clipIndex = 0;
    Ref<AudioSource> m_audioSource;
    std::optional<bool> m_audioPlaying; // while unset, the source's own state counts
    bool m_audioPaused = false;
    bool m_isSubscribed = false;
};

} // namespace Zephrun
