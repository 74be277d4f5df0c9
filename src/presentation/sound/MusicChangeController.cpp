/*
 * Forwards three parameterless commands, which layouts and clips can call by name, to the
 * MusicManager together with the volume and fade times set on this component. The values are read
 * at the moment of the call, so a later change does not affect a transition that has begun.
 */
#include "presentation/sound/MusicChangeController.h"

#include "presentation/sound/MusicManager.h"

namespace Zephrun {

DESCRIBE(MusicChangeController, Component, targetVolume, fadeOutTime, fadeInTime,
         TransitionCurrentMusicToMenuMusic, TransitionCurrentMusicToZoneMusic,
         TransitionCurrentMusicToJunctionMusic)

void MusicChangeController::TransitionCurrentMusicToMenuMusic() const {
    // Without a started manager the request is dropped, not kept for later.
    if (MusicManager* music = MusicManager::Instance())
        music->TransitionCurrentMusicToMenuMusic(targetVolume, fadeOutTime, fadeInTime);
}

void MusicChangeController::TransitionCurrentMusicToZoneMusic() const {
    if (MusicManager* music = MusicManager::Instance())
        music->TransitionCurrentMusicToZoneMusic(targetVolume, fadeOutTime, fadeInTime);
}

void MusicChangeController::TransitionCurrentMusicToJunctionMusic() const {
    if (MusicManager* music = MusicManager::Instance())
        music->TransitionCurrentMusicToJunctionMusic(targetVolume, fadeOutTime, fadeInTime);
}

} // namespace Zephrun
