#pragma once

#include "core/Platform.h"
#include "platform/sound/SoundClip.h"

namespace Zephrun {

// Will play the music of the menus and the zones.
class MusicManager {
public:
    static bool IsNull() { return false; }
    // Plays with the next run. May be called before the manager has started.
    static void SetCurrentZoneClip(std::shared_ptr<SoundClip> /*clip*/) {}
};

} // namespace Zephrun
