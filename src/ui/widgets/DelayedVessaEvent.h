#pragma once

#include "core/Platform.h"
#include "platform/objects/EventList.h"

namespace Zephrun {

// Raises an event some time after it is triggered. Deactivating the object cancels the pending triggers.
//
//     <DelayedVessaEvent m_delayTime="2" m_event="page.Close()"/>
class DelayedVessaEvent : public Component {
    REFLECTED
public:
    void Trigger();

    EventList m_event = EventList::Of<>();

protected:
    void OnDisable() override { m_triggerActive = false; }

private:
    Routine RaiseAfterDelay();

    float m_delayTime = 0;                // real seconds, so it also runs while the game is paused
    bool m_usesGameTime = false;          // a pause also delays the event
    bool m_blockMultipleTriggers = false; // ignores triggers while one is pending
    bool m_triggerActive = false;
};

} // namespace Zephrun
