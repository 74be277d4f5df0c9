#pragma once

#include "core/systems/MonoSingleton.h"

namespace Zephrun {

// The catalogue of companion sprites, gathered from the definitions on its child objects.
// PENDING: SpriteDatabase. Placeholder: it is empty and always counts as loaded.
class SpriteDatabase : public MonoSingleton<SpriteDatabase> {
    REFLECTED
public:
    bool IsLoaded() const { return true; }
};

} // namespace Zephrun
