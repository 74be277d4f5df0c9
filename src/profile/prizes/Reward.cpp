#include "profile/prizes/Reward.h"

namespace Zephrun {

DESCRIBE(Reward, Component, m_productId, m_integer)

} // namespace Zephrun
