#include "core/routines/CoroutineUtils.h"

namespace Zephrun {

DESCRIBE(CoroutineUtils, MonoSingleton<CoroutineUtils>)

} // namespace Zephrun
