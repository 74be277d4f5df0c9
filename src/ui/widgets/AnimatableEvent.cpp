/*
 * Compares the name with each entry in list order and raises the matches, so entries that share a
 * name all fire.
 */
#include "ui/widgets/AnimatableEvent.h"

namespace Zephrun {

DESCRIBE_RECORD(NamedVessaEvent, m_eventName, m_event)
DESCRIBE(AnimatableEvent, Component, TriggerEvent, m_namedEvents)

void AnimatableEvent::TriggerEvent(const std::string& eventName) {
    if (eventName.empty()) return;
    for (NamedVessaEvent& named : m_namedEvents) {
        if (named.m_eventName == eventName) named.m_event.Raise();
    }
}

} // namespace Zephrun
