#include "screens/events/EventInfo.h"

namespace Zephrun {

DESCRIBE(EventInfo, MenuPage)

} // namespace Zephrun
