/*
 * Drives one looping source whose volume is m_volume times the player's music setting. A
 * transition is a routine that fades m_volume to 0, swaps the clip and fades up again. OnFrame
 * applies the product anew in every frame, so a changed setting is heard without a fade. Routines
 * that overlap all work on the same m_volume.
 */
#include "presentation/sound/MusicManager.h"

#include "core/events/PQEventDispatch.h"
#include "platform/sound/AudioSource.h"
#include "shell/settings/GlobalSettings.h"

namespace Zephrun {

DESCRIBE(MusicManager, Component, m_audioPlayer, m_menuClip, m_junctionClip, Event_InitialGameLoadComplete)

void MusicManager::OnStart() {
    m_audioPlayer->loop = true;
    s_instance = this;
    PQEventDispatch::RegisterInterest(EventNames::InitialGameLoadComplete, this);
}

// Follows the setting, which the player can change at any time.
void MusicManager::OnFrame() { SetVolume(m_volume); }

void MusicManager::Event_InitialGameLoadComplete() { TransitionCurrentMusicToMenuMusic(1, 0, 0); }

bool MusicManager::IsMusic(const AudioSource* source) const { return source == m_audioPlayer.Get(); }

void MusicManager::TransitionCurrentMusicToMenuMusic(float targetVolume, float outTime, float inTime) {
    StartRoutine(FadeOutInTo(m_menuClip, targetVolume, outTime, inTime));
}

void MusicManager::TransitionCurrentMusicToZoneMusic(float targetVolume, float outTime, float inTime) {
    // The clip is chosen here, before the fade-out. A boss or zone clip set while the fade runs
    // takes effect only with the next transition.
    StartRoutine(FadeOutInTo(m_bossClip ? m_bossClip : m_currentZoneClip, targetVolume, outTime, inTime));
}

void MusicManager::TransitionCurrentMusicToJunctionMusic(float targetVolume, float outTime, float inTime) {
    StartRoutine(FadeOutInTo(m_junctionClip, targetVolume, outTime, inTime));
}

Routine MusicManager::FadeOutInTo(std::shared_ptr<SoundClip> clip, float targetVolume, float outTime,
                                  float inTime) {
    Routine fadeOut = FadeTo(0, outTime);
    co_await fadeOut;
    // A fade-out of no length finishes without waiting, so this lets one frame pass before the
    // clip is swapped.
    if (outTime <= 0) co_await NextFrame();
    m_audioPlayer->SetClip(std::move(clip));
    m_audioPlayer->Play();
    Routine fadeIn = FadeTo(targetVolume, inTime);
    co_await fadeIn;
}

Routine MusicManager::ChangeVolumeOfCurrentMusic(float targetVolume, float fadeTime, float changeDuration,
                                                 float fadeTimeAfterDuration) {
    // Taken before the fade, because this is the value to return to. If another fade is under way,
    // it is that fade's value at this moment.
    const float startingVolume = m_volume;
    Routine change = FadeTo(targetVolume, fadeTime);
    co_await change;
    // Without a fade time or a duration the new volume stays.
    if (fadeTime <= 0 || changeDuration <= 0) co_return;
    for (float held = 0; held < changeDuration; held += Time::Delta()) co_await NextFrame();
    Routine changeBack = FadeTo(startingVolume, fadeTimeAfterDuration);
    co_await changeBack;
}

// The source's volume moves by 1 / fadeTime per second at any setting, so a lower setting shortens the fade.
Routine MusicManager::FadeTo(float targetVolume, float fadeTime) {
    // With a fade time of 2 and a setting of 0.5, the full range takes 1 second. If either is 0
    // the volume jumps to its target, which also avoids a division by zero below.
    const float secondsForFullRange = fadeTime * GlobalSettings::CurrentMusicVolume();
    if (secondsForFullRange <= 0) {
        SetVolume(targetVolume);
        co_return;
    }
    const float direction = targetVolume < m_volume ? -1 : 1;
    // Counts down the distance instead of comparing m_volume with the target, so the loop ends
    // even if another fade moves m_volume meanwhile.
    for (float remaining = std::abs(targetVolume - m_volume); remaining > 0;) {
        const float step = Time::Delta() / secondsForFullRange;
        SetVolume(m_volume + step * direction);
        remaining -= step;
        co_await NextFrame();
    }
}

void MusicManager::SetVolume(float volume) {
    m_volume = std::clamp(volume, 0.0f, 1.0f);
    m_audioPlayer->volume = m_volume * GlobalSettings::CurrentMusicVolume();
}

} // namespace Zephrun
