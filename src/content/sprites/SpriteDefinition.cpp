/*
 * Describes the sprite key to reflection and hashes it.
 */
#include "content/sprites/SpriteDefinition.h"

DESCRIBE_ENUM(Zephrun::SpriteDefines::SpriteType, None, Durable, Consumable)

namespace Zephrun {

DESCRIBE_RECORD(SpriteDefinition, Type, Name)

int32_t SpriteDefinition::GetHashCode() const {
    // Unsigned arithmetic wraps on overflow, where signed arithmetic would be undefined.
    return static_cast<int32_t>((17u * 23 + static_cast<uint32_t>(Type)) * 23 +
                                std::hash<std::string>()(Name));
}

} // namespace Zephrun
