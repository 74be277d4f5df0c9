#pragma once

#include "core/Platform.h"

namespace platform {
class AudioSource;
class SoundClip;
} // namespace platform

namespace Zephrun {

// Plays the looping music of the menus, the zones and the junction. Its volumes are fractions of the player's
// music setting. Fades run in game time, and a fade time is what a change from 0 to 1 takes. Fades do not
// cancel each other: their steps add up.
class MusicManager : public Component {
    REFLECTED
public:
    static constexpr std::string_view Namespace = "Zephrun.Audio";

    // Null until the manager has started.
    static MusicManager* Instance() { return s_instance.Get(); }

    void TransitionCurrentMusicToMenuMusic(float targetVolume, float outTime, float inTime);
    void TransitionCurrentMusicToZoneMusic(float targetVolume, float outTime, float inTime);
    void TransitionCurrentMusicToJunctionMusic(float targetVolume, float outTime, float inTime);

    // Starts the clip from its beginning, even if it is already playing.
    Routine FadeOutInTo(std::shared_ptr<SoundClip> clip, float targetVolume, float outTime, float inTime);
    // With a fade time and a duration, the volume returns to its present value after that duration.
    Routine ChangeVolumeOfCurrentMusic(float targetVolume, float fadeTime, float changeDuration,
                                       float fadeTimeAfterDuration);

    // None of these changes the music that is playing.
    void SetZoneClip(std::shared_ptr<SoundClip> clip) { m_currentZoneClip = std::move(clip); }
    void UnSetZoneClips() { m_currentZoneClip = nullptr; }
    // Plays in place of the zone's clip until it is set to null.
    void SetBossClip(std::shared_ptr<SoundClip> clip) { m_bossClip = std::move(clip); }

    bool IsMusic(const AudioSource* source) const;

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    void Event_InitialGameLoadComplete();
    Routine FadeTo(float targetVolume, float fadeTime);
    void SetVolume(float volume);

    static inline Ref<MusicManager> s_instance;

    Ref<AudioSource> m_audioPlayer;
    std::shared_ptr<SoundClip> m_menuClip;
    std::shared_ptr<SoundClip> m_junctionClip;
    std::shared_ptr<SoundClip> m_currentZoneClip;
    std::shared_ptr<SoundClip> m_bossClip;

    // Kept apart from the source's volume, so that it survives while the music is switched off.
    float m_volume = 1;
};

} // namespace Zephrun
