#include "platform/interface/Raycaster.h"

namespace platform {

DESCRIBE(Raycaster, CanvasModifier)

} // namespace platform
