#pragma once

#include "core/systems/MonoSingleton.h"
#include "platform/text/DateTime.h"

namespace Zephrun {

class Event;
class PlayerState;
class PlayerStateWriter;

// The tickets that live events cost. They refill with time, can be bought, and are given for watching an
// advert.
class TicketManager : public MonoSingleton<TicketManager> {
    REFLECTED
public:
    int32_t StartingTickets() const { return m_startingTickets; }
    int32_t AdvertTicketReward() const { return m_advertTicketReward; }
    float TicketRefreshTime() const { return m_ticketRefreshTime; } // seconds for one ticket
    int32_t MaxPlayerTickets() const;                               // higher for members
    int32_t BuyTicketCost() const;

    static bool CanRunEvent(const Event& theEvent);
    // False without a manager.
    static bool TicketsFull();
    // Negative if the ticket is overdue.
    TimeSpan GetTimeUntilNextTicket() const;
    int32_t CalcRefillCost() const { return CalcRefillTicketsNumber() * BuyTicketCost(); }
    int32_t CalcRefillTicketsNumber() const;
    // The caller checks CanRunEvent first.
    void SpendTickets(PlayerStateWriter& writer, int32_t ticketCost) const;

    // Returns how many watched adverts count towards the limit.
    int32_t CountAdverts(const PlayerState& profile) const;
    bool IsAllowedToWatchAdvert() const;
    void WatchedAdvert(PlayerStateWriter& writer) const;

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void Event_PlayerStateCreated(PlayerStateWriter& writer);
    void Refill() const;
    void ResetAdvertWindow() const;
    void AddRefreshedTickets(DateTime stamp, int64_t count) const;

    int32_t m_startingTickets = 1;
    int32_t m_maxPlayerTickets = 8;
    float m_ticketRefreshTime = 420;
    int32_t m_maxNumAdvertsWithinTimeLimit = 1;
    float m_advertTimeLimitInHours = 24;
    int32_t m_advertTicketReward = 1;
};

} // namespace Zephrun
