#pragma once

#include "ui/pages/MenuPage.h"

namespace Zephrun {

// The page "events", which lists the live events.
// PENDING: EventsMenu. Placeholder: it lists nothing.
class EventsMenu : public MenuPage {
    REFLECTED
public:
    // Null while the page is not loaded.
    static EventsMenu* Instance() { return nullptr; }
    // Rebuilds the list.
    void Refresh() {}
};

} // namespace Zephrun
