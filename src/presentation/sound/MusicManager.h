#pragma once

#include "core/Platform.h"
#include "platform/sound/SoundClip.h"

namespace Zephrun {

// Plays the music of the menus and zones.
// PENDING: MusicManager. Placeholder: it plays nothing and always counts as present.
class MusicManager {
public:
    static bool IsNull() { return false; }
    // Sets the music for the next run. May be called before the manager has started.
    static void SetCurrentZoneClip(std::shared_ptr<SoundClip> /*clip*/) {}
};

} // namespace Zephrun
