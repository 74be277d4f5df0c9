#pragma once

#include "core/systems/MonoSingleton.h"

namespace Zephrun {

class Sprite;

// The catalogue of companion sprites, gathered from the definitions on its child objects.
// PENDING: SpriteDatabase. Placeholder: it is empty and always counts as loaded.
class SpriteDatabase : public MonoSingleton<SpriteDatabase> {
    REFLECTED
public:
    bool IsLoaded() const { return true; }
    // Returns null if no sprite has this id.
    static const Sprite* GetSpriteByUniqueId(int32_t /*id*/) { return nullptr; }
};

} // namespace Zephrun
