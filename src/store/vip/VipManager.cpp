#include "store/vip/VipManager.h"

#include "profile/PlayerStateRanges.h"
#include "profile/PlayerStateWriter.h"
#include "shell/text/TimeDisplayUtility.h"
#include "store/notifications/NotificationScheduler.h"
#include "store/tickets/TicketManager.h"

namespace Zephrun {

DESCRIBE(VipManager, MonoSingleton<VipManager>, m_vipSubscriptionDays, m_vipTicketCapIncrease,
         m_vipFreeRevives)
DESCRIBE(VipChecker, Component, IsVip, IsNotVip, VipTime)

namespace {

DateTime EndOf(const PlayerState& profile) {
    return profile.VipSubscriptionDate + std::chrono::hours(profile.VipDurationHours);
}

} // namespace

bool VipManager::IsVip() {
    const PlayerState* const profile = PlayerState::Instance();
    if (IsNull() || !profile) return false;
    const DateTime now = PQTime::Now();
    return profile->VipSubscriptionDate <= now && now <= EndOf(*profile);
}

DateTime VipManager::GetExpiryTime() const { return IsVip() ? EndOf(*PlayerState::Instance()) : DateTime(); }

int32_t VipManager::GetRemainingVIPTimeInSeconds() const {
    if (!IsVip()) return 0;
    const TimeSpan remaining = EndOf(*PlayerState::Instance()) - PQTime::Now();
    return static_cast<int32_t>(std::chrono::duration_cast<std::chrono::seconds>(remaining).count());
}

void VipManager::PurchaseVipMode(int32_t hours, PlayerStateWriter& writer) {
    const PlayerState& profile = writer.PlayerState.Instance();
    // An unconfirmed clock can be behind. The whole membership then counts from now, so that its correction
    // takes nothing from the new hours.
    if (!IsVip() || !PQTime::IsConfirmed()) {
        const DateTime now = PQTime::Now();
        const TimeSpan remaining = IsVip() ? EndOf(profile) - now : TimeSpan();
        writer.PlayerState.SetVipSubscriptionDate(now);
        writer.PlayerState.SetVipDurationHours(
            static_cast<int32_t>(std::chrono::ceil<std::chrono::hours>(remaining).count()));
    }
    const int32_t room = PlayerStateRanges::MaxVipDurationHours - profile.VipDurationHours;
    writer.PlayerState.SetVipDurationHours(profile.VipDurationHours + std::min(hours, room));
    // The limit is higher from now on.
    if (const TicketManager* tickets = TicketManager::Instance())
        writer.PlayerState.AddTickets(tickets->MaxPlayerTickets() - profile.Tickets);
    if (NotificationScheduler* reminders = NotificationScheduler::Instance())
        reminders->OnKavumBoostTimeAltered();
}

const std::string& VipChecker::VipTime() const {
    const int32_t seconds = IsVip() ? VipManager::Instance()->GetRemainingVIPTimeInSeconds() : -1;
    if (std::exchange(m_shownSeconds, seconds) == seconds) return m_vipTime;
    m_vipTime = seconds < 0 ? "" : TimeDisplayUtility::FormatTimeRemaining(std::chrono::seconds(seconds));
    return m_vipTime;
}

} // namespace Zephrun
