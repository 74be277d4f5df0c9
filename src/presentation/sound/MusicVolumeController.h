#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Lets layouts and clips change the volume of the music; see MusicManager::ChangeVolumeOfCurrentMusic().
class MusicVolumeController : public Component {
    REFLECTED
public:
    static constexpr std::string_view Namespace = "Zephrun.Audio";

    static inline Ref<MusicVolumeController> LastActivatedMusicVolumeController;

    float targetVolume = 1;
    float fadeTime = 0;
    float changeDuration = 0;
    float fadeTimeAfterDuration = 0;

    void ChangeVolumeOfMusic();
    // The caller starts the routine. There must be a MusicManager.
    Routine ChangeVolumeOfMusicInstantly();
};

} // namespace Zephrun
