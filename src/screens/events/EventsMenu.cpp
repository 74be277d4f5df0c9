#include "screens/events/EventsMenu.h"

namespace Zephrun {

DESCRIBE(EventsMenu, MenuPage)

} // namespace Zephrun
