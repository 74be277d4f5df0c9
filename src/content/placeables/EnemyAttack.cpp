#include "content/placeables/EnemyAttack.h"

namespace Zephrun {

DESCRIBE(EnemyAttack, Component)

} // namespace Zephrun
