#pragma once

#include <cstdint>
#include <memory>
#include <string>

namespace Zephrun {

class Event;

// Creates and manages the live events that the server defines.
// PENDING: EventsController. Placeholder: there are no events.
class EventsController {
public:
    // The number of events that the last update of the definitions added.
    static int32_t GetNewEventCount() { return 0; }
    // True during the run of a live event.
    static bool HasEnrolledEvent() { return false; }
    // The event whose run has just ended; null again when the next run starts.
    static std::shared_ptr<Event> EventRunEnded() { return nullptr; }
    // The event of the current or the last event run.
    static std::shared_ptr<Event> LastActiveEvent() { return nullptr; }
    static std::string GetEnrolledEventTitle() { return {}; }
};

} // namespace Zephrun
