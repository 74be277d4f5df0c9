#pragma once

namespace Zephrun {

// Refills and spends the tickets that live events cost.
// PENDING: TicketManager. Placeholder: it never refills, and the tickets never count as full.
class TicketManager {
public:
    static bool TicketsFull() { return false; }
};

} // namespace Zephrun
