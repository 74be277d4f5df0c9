#include "platform/interface/Graphic.h"

namespace platform {

DESCRIBE(Graphic, Component, color, takesTouches, m_material)

} // namespace platform
