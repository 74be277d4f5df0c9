/*
 * Raises one of three event lists on enabling, chosen by the claim status that the manager gives
 * for m_claimDay.
 */
#include "screens/daily/DailyLoginBonusEvents.h"

#include "profile/daily/DailyLoginBonusManager.h"

namespace Zephrun {

DESCRIBE(DailyLoginBonusEvents, Component, IsInCalendar, m_claimDay, m_OnEnableClaimed,
         m_OnEnableUnlockedClaim, m_OnEnableLockedClaim)

bool DailyLoginBonusEvents::IsInCalendar() const {
    const DailyLoginBonusManager* manager = DailyLoginBonusManager::Instance();
    // Days count from 1, so in a calendar of 7 days, day 7 is inside and day 8 is not.
    return manager && m_claimDay <= manager->GetNumDays();
}

void DailyLoginBonusEvents::OnEnable() {
    const DailyLoginBonusManager* manager = DailyLoginBonusManager::Instance();
    if (!manager) return;
    using enum DailyLoginBonusManager::ClaimStatus;
    // A status outside these three raises nothing.
    switch (manager->GetClaimStatus(m_claimDay)) {
    case claimed:
        return m_OnEnableClaimed.Raise();
    case unlocked_claim:
        return m_OnEnableUnlockedClaim.Raise();
    case locked_claim:
        return m_OnEnableLockedClaim.Raise();
    }
}

} // namespace Zephrun
