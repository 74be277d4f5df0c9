#pragma once

#include "core/Platform.h"
#include "platform/objects/EventList.h"

namespace Zephrun {

struct NamedVessaEvent {
    REFLECTED_RECORD
    std::string m_eventName;
    EventList m_event = EventList::Of<>();
};

// Lets a clip raise events by name. Unlike the clip's own calls, they can reach objects outside its subtree.
class AnimatableEvent : public Component {
    REFLECTED
public:
    // Raises every event with this name. An empty name raises nothing.
    void TriggerEvent(const std::string& eventName);

private:
    std::vector<NamedVessaEvent> m_namedEvents;
};

} // namespace Zephrun
