#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Will play the music of the menus and the zones.
class MusicManager {
public:
    static bool IsNull() { return false; }
};

} // namespace Zephrun
