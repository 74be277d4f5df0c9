#pragma once

#include "core/systems/MonoSingleton.h"
#include "profile/PlayerState.h"

namespace Zephrun {

class PlayerStateWriter;

// Manages the music and sound effect volumes (0 to 1). Stores them in the profile and applies them to the
// audio mixer.
class GlobalSettings : public MonoSingleton<GlobalSettings> {
    REFLECTED
public:
    float MusicVolume() const { return m_musicVolume; }
    float SfxVolume() const { return m_sfxVolume; }
    // The same, or full volume where there are no settings.
    static float CurrentMusicVolume() { return NotNull() ? Instance()->m_musicVolume : 1; }
    static float CurrentSfxVolume() { return NotNull() ? Instance()->m_sfxVolume : 1; }

    // The overloads without a writer send the change with the next transaction.
    void ChangeMusicVolume(float volume);
    void ChangeMusicVolume(float volume, PlayerStateWriter& writer);
    void ChangeSfxVolume(float volume);
    void ChangeSfxVolume(float volume, PlayerStateWriter& writer);

    // Applies the volumes to the mixer as soon as the MusicManager exists.
    Routine ApplySettings();
    // Mutes the mixer without changing the stored volumes.
    void TemporarilyMuteAudio();
    // Restores sound effects immediately and fades the music in over one second.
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
    float m_minVolumeValue = -80; // decibels at volume 0
    float m_maxVolumeValue = 0;   // decibels at volume 1
};

} // namespace Zephrun
