#pragma once

#include "core/systems/MonoSingleton.h"
#include "profile/PlayerState.h"

namespace Zephrun {

class PlayerStateWriter;

// The volumes of music and sounds, from 0 to 1: keeps them in the profile and applies them to the mixer.
class GlobalSettings : public MonoSingleton<GlobalSettings> {
    REFLECTED
public:
    float MusicVolume() const { return m_musicVolume; }
    float SfxVolume() const { return m_sfxVolume; }

    // Without a writer the change travels with the next transaction.
    void ChangeMusicVolume(float volume);
    void ChangeMusicVolume(float volume, PlayerStateWriter& writer);
    void ChangeSfxVolume(float volume);
    void ChangeSfxVolume(float volume, PlayerStateWriter& writer);

    // As soon as there is music.
    Routine ApplySettings();
    // The volumes stay as they are set.
    void TemporarilyMuteAudio();
    // The sounds at once, the music within a second.
    void RestoreMutedAudio();
    void CancelChanges();

protected:
    void OnStart() override;

private:
    using EditablePlayerState = PlayerState::EditablePlayerState;

    void Event_PlayerStateCreated(PlayerStateWriter& writer);
    void Event_PlayerStateLoadComplete(const PlayerState& state);

    void SetMusicVolume(float volume, EditablePlayerState& playerState);
    void SetSfxVolume(float volume, EditablePlayerState& playerState);
    void Apply(const std::string& mixerVolume, float volume) const;
    Routine FadeUpMusic();

    float m_musicVolume = 1;
    float m_sfxVolume = 1;
    float m_minVolumeValue = -80; // decibels of volume 0
    float m_maxVolumeValue = 0;   // of volume 1
};

} // namespace Zephrun
