#include "presentation/world/SkyboxController.h"

namespace Zephrun {

DESCRIBE(SkyboxController, Component)

} // namespace Zephrun
