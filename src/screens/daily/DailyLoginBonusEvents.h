#pragma once

#include "platform/objects/EventList.h"

namespace Zephrun {

// Gives one day of the login calendar its look each time it is enabled.
class DailyLoginBonusEvents : public Component {
    REFLECTED
public:
    // False if the calendar is shorter.
    bool IsInCalendar() const;

protected:
    void OnEnable() override;

private:
    int32_t m_claimDay = 1;
    EventList m_OnEnableClaimed;
    EventList m_OnEnableUnlockedClaim;
    EventList m_OnEnableLockedClaim;
};

} // namespace Zephrun
