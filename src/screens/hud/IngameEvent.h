#pragma once

#include "core/Platform.h"

#include <string>

namespace Zephrun {

// The panel that names the live event at the start of its run. EventsController opens its page after the
// intro.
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
    // The title and the objective of the current event; empty without one.
    const std::string& EventName() const;
    const std::string& EventObjective() const;

private:
    Routine ShowEvent(EventPanel thisEvent, EventPanel nextEvent);
    Routine HideEvent(EventPanel thisEvent, EventPanel nextEvent);

    EventPanel m_singleEvent;
    float m_timeBetweenPanels = 1; // in seconds of game time, like the next one
    float m_timePanelsOnScreen = 3;
    bool m_showEvents = false;
};

} // namespace Zephrun
