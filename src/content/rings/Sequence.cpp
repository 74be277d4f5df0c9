#include "content/rings/Sequence.h"

namespace Zephrun {

DESCRIBE(Sequence, Component, m_type)

} // namespace Zephrun
