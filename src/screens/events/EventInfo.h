#pragma once

#include "store/events/Event.h"
#include "ui/pages/MenuPage.h"

namespace Zephrun {

// The page "Events_Info", which shows one live event and starts its runs.
// PENDING: EventInfo. Placeholder: it only knows which event to show.
class EventInfo : public MenuPage {
    REFLECTED
public:
    // The event that the page shows. Null for the event whose run has just ended.
    static const std::shared_ptr<Zephrun::Event>& Event() { return s_myEvent(); }
    static void SetEvent(std::shared_ptr<Zephrun::Event> event) { s_myEvent() = std::move(event); }

private:
    struct State {
        std::shared_ptr<Zephrun::Event> m_event;
    };
    static std::shared_ptr<Zephrun::Event>& s_myEvent() { return platform::Engine::State<State>().m_event; }
};

} // namespace Zephrun
