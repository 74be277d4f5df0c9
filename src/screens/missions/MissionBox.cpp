#include "screens/missions/MissionBox.h"

namespace Zephrun {

DESCRIBE(MissionBox, Component)

} // namespace Zephrun
