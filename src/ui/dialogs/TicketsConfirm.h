#pragma once

namespace Zephrun {

// Will be the dialog "ticketsconfirm", which says that the tickets have been refilled, or were full.
class TicketsConfirm {
public:
    static void SetRefilled(bool /*refilled*/) {}
};

} // namespace Zephrun
