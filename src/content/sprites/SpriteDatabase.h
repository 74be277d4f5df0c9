#pragma once

#include "core/systems/MonoSingleton.h"

namespace Zephrun {

// The companion sprites that exist. Will gather their definitions from the objects below it; until those are
// authored it is complete as it stands.
class SpriteDatabase : public MonoSingleton<SpriteDatabase> {
    REFLECTED
public:
    bool IsLoaded() const { return true; }
};

} // namespace Zephrun
