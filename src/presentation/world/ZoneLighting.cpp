#include "presentation/world/ZoneLighting.h"

namespace Zephrun {

DESCRIBE(ZoneLighting, Component)

} // namespace Zephrun
