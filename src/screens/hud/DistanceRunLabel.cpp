/*
 * Describes Distance and Deactivate so that they can be reached through reflection.
 */
#include "screens/hud/DistanceRunLabel.h"

namespace Zephrun {

DESCRIBE(DistanceRunLabel, MonoSingleton<DistanceRunLabel>, Deactivate, Distance)

} // namespace Zephrun
