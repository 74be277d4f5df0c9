#include "platform/interface/Graphic.h"

namespace platform {

DESCRIBE(Graphic, Component, color, takesTouches, material)

} // namespace platform
