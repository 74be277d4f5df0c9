#include "ui/effects/Gradient.h"

namespace Zephrun {

DESCRIBE(Gradient, Component, m_start, m_end)

} // namespace Zephrun
