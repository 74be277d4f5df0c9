#pragma once

#include "core/Platform.h"

#include <string>

namespace Zephrun {

// The panel that names the live event at the start of its run.
// PENDING: EventsController. It must open the page "ingame_event" after the intro of an event's run, and the
// page has no layout file yet. Its m_onShow calls ShowEvents, and its m_onHide HideEvents.
class IngameEvent : public Component {
    REFLECTED
public:
    struct EventPanel {
        REFLECTED_RECORD
        Ref<Object> m_event; // a panel without an object is skipped
        // The names of two clips of the object's Animator. Either may be empty.
        std::string m_startAnim;
        std::string m_leaveAnim;
    };

    void ShowEvents();
    void HideEvents();
    // The title of the current event; empty without one.
    std::string EventName() const;

private:
    Routine ShowEvent(EventPanel thisEvent, EventPanel nextEvent);
    Routine HideEvent(EventPanel thisEvent, EventPanel nextEvent);

    EventPanel m_singleEvent;
    float m_timeBetweenPanels = 1; // in seconds of game time, like the next one
    float m_timePanelsOnScreen = 3;
    bool m_showEvents = false;
};

} // namespace Zephrun
