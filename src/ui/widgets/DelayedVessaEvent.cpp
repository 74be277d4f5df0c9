/*
 * Starts a routine for each accepted trigger, which waits in game time or real time and then
 * raises the event. Unless multiple triggers are blocked, several waits can run side by side.
 */
#include "ui/widgets/DelayedVessaEvent.h"

#include "core/objects/Utilities.h"

namespace Zephrun {

DESCRIBE(DelayedVessaEvent, Component, Trigger, m_event, m_delayTime, m_usesGameTime, m_blockMultipleTriggers)

void DelayedVessaEvent::Trigger() {
    if (!(m_blockMultipleTriggers && m_triggerActive)) StartRoutine(RaiseAfterDelay());
}

Routine DelayedVessaEvent::RaiseAfterDelay() {
    m_triggerActive = true;
    if (m_usesGameTime) {
        co_await Seconds(m_delayTime);
    } else if (m_delayTime > 0) {
        Routine wait = Utilities::WaitForRealSeconds(m_delayTime);
        co_await wait;
    }
    m_event.Raise();
    // Cleared after the event, so with blocking on, a trigger from inside a handler is ignored.
    m_triggerActive = false;
}

} // namespace Zephrun
