#pragma once

#include "ui/pages/DialogPage.h"

namespace Zephrun {

class Event;

// The dialog "event_enter". It waits for the server to admit the player to a live event, and then starts the
// event's run.
class EventEnterDialog : public DialogPage {
    REFLECTED
public:
    // The event that the player is entering. Set it before opening the dialog or calling EventCommence().
    static void SetEvent(std::shared_ptr<Event> event) { m_myEvent() = std::move(event); }
    // Pays the tickets and starts the run, without asking the server.
    static void EventCommence(std::shared_ptr<Event> currentEvent);

    void Show(const Value& parameters) override;
    void Hide() override;
    void UserCancelled();

private:
    struct State {
        std::shared_ptr<Event> m_event;
    };
    static std::shared_ptr<Event>& m_myEvent() { return platform::Engine::State<State>().m_event; }

    void Event_EnterEventResponse(int32_t enterStatus);
};

} // namespace Zephrun
