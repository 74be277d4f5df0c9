#include "shell/settings/GlobalSettings.h"

#include "core/events/PQEventDispatch.h"
#include "platform/sound/SoundOutput.h"
#include "presentation/sound/MusicManager.h"
#include "profile/PlayerStateWriter.h"

namespace Zephrun {

DESCRIBE(GlobalSettings, MonoSingleton<GlobalSettings>, Event_PlayerStateCreated,
         Event_PlayerStateLoadComplete, m_minVolumeValue, m_maxVolumeValue)

namespace {

// Names of the mixer's volume parameters.
const std::string musicParameter = "musicVolume";
const std::string sfxParameter = "sfxVolume";

} // namespace

void GlobalSettings::OnStart() {
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateCreated, this);
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateLoadComplete, this);
}

void GlobalSettings::Event_PlayerStateCreated(PlayerStateWriter& writer) {
    constexpr int32_t unknownAge = -1;
    writer.PlayerState.SetPlayersAge(unknownAge);
    writer.PlayerState.SetPlayersAgeRange(unknownAge, unknownAge);
    ChangeMusicVolume(1, writer);
    ChangeSfxVolume(1, writer);
}

void GlobalSettings::Event_PlayerStateLoadComplete(const PlayerState& state) {
    m_sfxVolume = state.SFXVolume;
    m_musicVolume = state.MusicVolume;
    StartRoutine(ApplySettings());
}

void GlobalSettings::ChangeMusicVolume(float volume) {
    NonCriticalPlayerStateWriter writer;
    SetMusicVolume(volume, writer.PlayerState);
}
void GlobalSettings::ChangeMusicVolume(float volume, PlayerStateWriter& writer) {
    SetMusicVolume(volume, writer.PlayerState);
}
void GlobalSettings::ChangeSfxVolume(float volume) {
    NonCriticalPlayerStateWriter writer;
    SetSfxVolume(volume, writer.PlayerState);
}
void GlobalSettings::ChangeSfxVolume(float volume, PlayerStateWriter& writer) {
    SetSfxVolume(volume, writer.PlayerState);
}

void GlobalSettings::SetMusicVolume(float volume, EditablePlayerState& playerState) {
    m_musicVolume = volume;
    playerState.SetMusicVolume(volume);
    Apply(musicParameter, volume);
}

void GlobalSettings::SetSfxVolume(float volume, EditablePlayerState& playerState) {
    m_sfxVolume = volume;
    playerState.SetSFXVolume(volume);
    Apply(sfxParameter, volume);
}

void GlobalSettings::Apply(const std::string& mixerVolume, float volume) const {
    const float decibels = std::lerp(m_minVolumeValue, m_maxVolumeValue, std::clamp(volume, 0.0f, 1.0f));
    Engine::State<SoundOutput>().SetDecibels(mixerVolume, decibels);
}

Routine GlobalSettings::ApplySettings() {
    while (!MusicManager::Instance()) co_await NextFrame();
    Apply(sfxParameter, m_sfxVolume);
    Apply(musicParameter, m_musicVolume);
}

void GlobalSettings::TemporarilyMuteAudio() {
    Apply(sfxParameter, 0);
    Apply(musicParameter, 0);
}

void GlobalSettings::RestoreMutedAudio() {
    Apply(sfxParameter, m_sfxVolume);
    StartRoutine(FadeUpMusic());
}

Routine GlobalSettings::FadeUpMusic() {
    for (float progress = 0; progress < 1;) {
        progress += Time::Delta();
        Apply(musicParameter, std::min(progress, 1.0f) * m_musicVolume);
        co_await NextFrame();
    }
}

void GlobalSettings::CancelChanges() {
    ChangeMusicVolume(m_musicVolume);
    ChangeSfxVolume(m_sfxVolume);
}

} // namespace Zephrun
