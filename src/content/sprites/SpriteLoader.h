#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Creates the equipped sprites' objects for a run, and destroys them afterwards.
// PENDING: SpriteLoader. Placeholder: it loads nothing.
class SpriteLoader {
public:
    static Routine PerformSpriteLoading() { co_return; }
    static Routine PerformSpriteUnloading() { co_return; }
};

} // namespace Zephrun
