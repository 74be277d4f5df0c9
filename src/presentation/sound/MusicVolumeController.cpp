/*
 * Passes the volume and times of this component to the MusicManager, and remembers itself as the
 * controller used last.
 */
#include "presentation/sound/MusicVolumeController.h"

#include "presentation/sound/MusicManager.h"

namespace Zephrun {

DESCRIBE(MusicVolumeController, Component, targetVolume, fadeTime, changeDuration, fadeTimeAfterDuration,
         ChangeVolumeOfMusic)

void MusicVolumeController::ChangeVolumeOfMusic() {
    LastActivatedMusicVolumeController = this;
    if (MusicManager* music = MusicManager::Instance()) {
        // Started on the manager, not on this component, because it is the manager's volume that
        // the routine keeps changing.
        music->StartRoutine(
            music->ChangeVolumeOfCurrentMusic(targetVolume, fadeTime, changeDuration, fadeTimeAfterDuration));
    }
}

Routine MusicVolumeController::ChangeVolumeOfMusicInstantly() {
    LastActivatedMusicVolumeController = this;
    // The zeros make the routine set the volume without a fade and end there.
    return MusicManager::Instance()->ChangeVolumeOfCurrentMusic(targetVolume, 0, 0, 0);
}

} // namespace Zephrun
