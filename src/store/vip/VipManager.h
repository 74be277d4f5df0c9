#pragma once

#include "core/systems/MonoSingleton.h"
#include "platform/text/DateTime.h"

namespace Zephrun {

class PlayerStateWriter;

// The player's timed membership and its benefits. The static methods answer like for a player without a
// membership if there is no manager.
class VipManager : public MonoSingleton<VipManager> {
    REFLECTED
public:
    static bool IsVip();
    static int32_t CurrentVipTicketCapIncrease() { return IsVip() ? Instance()->m_vipTicketCapIncrease : 0; }
    // The free revives that the membership gives in each run.
    static int32_t CurrentVipFreeRevives() { return IsVip() ? Instance()->m_vipFreeRevives : 0; }
    // Starts or extends the membership.
    static void PurchaseVipMode(int32_t hours, PlayerStateWriter& writer);

    int32_t VipTicketCapIncreaseValue() const { return m_vipTicketCapIncrease; }
    int32_t SubscriptionDays() const { return m_vipSubscriptionDays; }
    int32_t GetRemainingVIPTimeInSeconds() const;
    DateTime GetExpiryTime() const; // DateTime() without a membership
    void PurchaseVipModeSubscription(PlayerStateWriter& writer) const {
        PurchaseVipMode(m_vipSubscriptionDays * 24, writer);
    }

private:
    int32_t m_vipSubscriptionDays = 30;
    int32_t m_vipTicketCapIncrease = 4;
    int32_t m_vipFreeRevives = 1;
};

// Lets a page bind to the state of the membership.
class VipChecker : public Component {
    REFLECTED
public:
    bool IsVip() const { return VipManager::IsVip(); }
    bool IsNotVip() const { return !IsVip(); }
    const std::string& VipTime() const; // the remaining time; empty without a membership

private:
    mutable int32_t m_shownSeconds = -1;
    mutable std::string m_vipTime;
};

} // namespace Zephrun
