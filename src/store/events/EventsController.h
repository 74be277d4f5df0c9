#pragma once

#include <cstdint>

namespace Zephrun {

// Creates and manages the live events that the server defines.
// PENDING: EventsController. Placeholder: there are no events.
class EventsController {
public:
    // The number of events that the last update of the definitions added.
    static int32_t GetNewEventCount() { return 0; }
};

} // namespace Zephrun
