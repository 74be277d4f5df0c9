#pragma once

#include <memory>

namespace Zephrun {

class Event;

// Will be the dialog "tickets", which sells them.
class TicketsDialog {
public:
    // The event that they are bought for; none for a plain refill.
    static void SetCurrentEvent(std::shared_ptr<Event> /*event*/) {}
};

} // namespace Zephrun
