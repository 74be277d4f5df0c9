#include "platform/interface/CanvasModifier.h"

namespace platform {

DESCRIBE(CanvasModifier, Component)

} // namespace platform
