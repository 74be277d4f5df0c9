#include "server/abtests/ABFileUpdater.h"

namespace Zephrun {

DESCRIBE(ABFileUpdater, MonoSingleton<ABFileUpdater>)

} // namespace Zephrun
