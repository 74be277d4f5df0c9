#include "store/RateUs.h"

namespace Zephrun {

DESCRIBE(RateUs, MonoSingleton<RateUs>, m_storeURL_GooglePlay)

} // namespace Zephrun
