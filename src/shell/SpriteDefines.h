/*
 * Gathers the constants for companion sprites: a type with its own value for none, a load limit
 * and the tags.
 */
#pragma once

#include <cstdint>
#include <string_view>

#include "shell/TagNames.h"

namespace Zephrun {

// Types, limits and tags of the companion sprites.
class SpriteDefines {
public:
    enum class SpriteType : int32_t { None = -1, Durable = 0, Consumable = 1 };

    static constexpr int MaxLoadedSprites = 3;
    // Taken from TagNames, so the text is defined once.
    static constexpr std::string_view SpriteRootTag = TagNames::SpriteRoot;
    static constexpr std::string_view SpriteDatabaseTag = TagNames::SpriteDatabase;
    static constexpr std::string_view SpritePacksTag = TagNames::SpritePacks;
};

} // namespace Zephrun
