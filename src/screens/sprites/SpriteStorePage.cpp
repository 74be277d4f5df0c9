#include "screens/sprites/SpriteStorePage.h"

namespace Zephrun {

DESCRIBE(SpriteStorePage, MenuPage)

} // namespace Zephrun
