#pragma once

namespace Zephrun {

// Will refill and spend the tickets that live events cost. So far there is no cap that a player could reach.
class TicketManager {
public:
    static bool TicketsFull() { return false; }
};

} // namespace Zephrun
