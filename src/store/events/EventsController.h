#pragma once

#include <cstdint>

namespace Zephrun {

// Will make the live events from the server's definitions. So far there are none.
class EventsController {
public:
    // Those that the last update of the definitions brought.
    static int32_t GetNewEventCount() { return 0; }
};

} // namespace Zephrun
