#include "screens/events/EventPopUp.h"

namespace Zephrun {

DESCRIBE(EventPopUp, Component)

} // namespace Zephrun
