#include "profile/missions/MissionManager.h"

namespace Zephrun {

DESCRIBE(MissionManager, MonoSingleton<MissionManager>)

} // namespace Zephrun
