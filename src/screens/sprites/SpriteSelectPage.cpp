#include "screens/sprites/SpriteSelectPage.h"

namespace Zephrun {

DESCRIBE(SpriteSelectPage, MenuPage)

} // namespace Zephrun
