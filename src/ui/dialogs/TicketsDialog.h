#pragma once

#include <memory>

namespace Zephrun {

class Event;

// The dialog "tickets", which sells event tickets.
// PENDING: TicketsDialog. Placeholder: it has no page.
class TicketsDialog {
public:
    // The event that they are bought for; none for a plain refill.
    static void SetCurrentEvent(std::shared_ptr<Event> /*event*/) {}
};

} // namespace Zephrun
