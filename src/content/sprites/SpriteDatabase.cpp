#include "content/sprites/SpriteDatabase.h"

namespace Zephrun {

DESCRIBE(SpriteDatabase, MonoSingleton<SpriteDatabase>)

} // namespace Zephrun
