#include "store/events/Event.h"

namespace Zephrun {

void EventDefinition::CreateFromServerData(const EventDef& serverData) {
    m_eventId = serverData.m_eventId;
    m_state = serverData.m_state;
    m_startTime = DateTime::FromUnixMilliseconds(serverData.m_startTimeUTC);
    m_expiry = DateTime::FromUnixMilliseconds(serverData.m_endTimeUTC);
}

} // namespace Zephrun
