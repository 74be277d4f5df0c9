#include "content/sprites/SpriteDefinition.h"

DESCRIBE_ENUM(Zephrun::SpriteDefines::SpriteType, None, Durable, Consumable)

namespace Zephrun {

DESCRIBE_RECORD(SpriteDefinition, Type, Name)

} // namespace Zephrun
