#pragma once

namespace Zephrun {

// The dialog "ticketsconfirm", which says that the tickets were refilled or are already full.
// PENDING: TicketsConfirm. Placeholder: it has no page.
class TicketsConfirm {
public:
    static void SetRefilled(bool /*refilled*/) {}
};

} // namespace Zephrun
