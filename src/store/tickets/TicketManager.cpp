#include "store/tickets/TicketManager.h"

#include "core/events/PQEventDispatch.h"
#include "profile/PlayerStateWriter.h"
#include "shell/flow/GameFlow.h"
#include "store/catalogue/VendorProduct.h"
#include "store/events/Event.h"
#include "store/vip/VipManager.h"

namespace Zephrun {

DESCRIBE(TicketManager, MonoSingleton<TicketManager>, Event_PlayerStateCreated, m_startingTickets,
         m_maxPlayerTickets, m_ticketRefreshTime, m_maxNumAdvertsWithinTimeLimit, m_advertTimeLimitInHours,
         m_advertTicketReward)

namespace {

using FloatSeconds = std::chrono::duration<float>;
using FloatHours = std::chrono::duration<float, std::ratio<3600>>;

TimeSpan FromSeconds(double seconds) {
    return std::chrono::round<TimeSpan>(std::chrono::duration<double>(seconds));
}

} // namespace

void TicketManager::OnCreate() {
    MonoSingleton::OnCreate();
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateCreated, this);
}

void TicketManager::Event_PlayerStateCreated(PlayerStateWriter& writer) {
    const DateTime now = PQTime::Now();
    writer.PlayerState.SetTickets(m_startingTickets);
    writer.PlayerState.SetLastTicketRefresh(now);
    writer.PlayerState.ResetWatchedLastTicketRefresh(now);
}

void TicketManager::OnFrame() {
    if (!PlayerState::Instance() || VipManager::IsNull() || GameFlow::RunInProgress()) return;
    Refill();
    ResetAdvertWindow();
}

// --- Questions ---

int32_t TicketManager::MaxPlayerTickets() const {
    return m_maxPlayerTickets + VipManager::CurrentVipTicketCapIncrease();
}

int32_t TicketManager::BuyTicketCost() const {
    const VendorProduct* const ticket = Vendor::GetProduct(Vendor::ProductNames::TicketProductName);
    return ticket ? ticket->CalculateCost(0).m_cost : 0;
}

bool TicketManager::CanRunEvent(const Event& theEvent) {
    const PlayerState* const profile = PlayerState::Instance();
    return profile && profile->Tickets >= theEvent.Cost();
}

bool TicketManager::TicketsFull() {
    const PlayerState* const profile = PlayerState::Instance();
    return NotNull() && profile && profile->Tickets >= Instance()->MaxPlayerTickets();
}

TimeSpan TicketManager::GetTimeUntilNextTicket() const {
    const PlayerState* const profile = PlayerState::Instance();
    if (!profile || profile->LastTicketRefresh == DateTime()) return {};
    return profile->LastTicketRefresh + FromSeconds(m_ticketRefreshTime) - PQTime::Now();
}

int32_t TicketManager::CalcRefillTicketsNumber() const {
    const PlayerState* const profile = PlayerState::Instance();
    return profile ? std::max(MaxPlayerTickets() - profile->Tickets, 0) : 0;
}

// --- Refilling ---

// Whole tickets only, so that the time already waited counts towards the next one. A full count still moves
// the stamp.
void TicketManager::Refill() const {
    const DateTime last = PlayerState::Instance()->LastTicketRefresh;
    if (last == DateTime()) return AddRefreshedTickets(PQTime::Now(), 0);
    const float elapsed = FloatSeconds(PQTime::Now() - last).count();
    if (elapsed <= m_ticketRefreshTime) return;
    const auto count = static_cast<int64_t>(elapsed / m_ticketRefreshTime);
    AddRefreshedTickets(last + FromSeconds(double{m_ticketRefreshTime} * static_cast<double>(count)), count);
}

void TicketManager::AddRefreshedTickets(DateTime stamp, int64_t count) const {
    NonCriticalPlayerStateWriter writer;
    const int64_t tickets =
        std::clamp<int64_t>(PlayerState::Instance()->Tickets + count, 0, MaxPlayerTickets());
    writer.PlayerState.SetTickets(static_cast<int32_t>(tickets));
    writer.PlayerState.SetLastTicketRefresh(stamp);
    writer.Dispose();
    PQEventDispatch::GenerateEvent(EventNames::OnTicketsRefreshed);
}

void TicketManager::SpendTickets(PlayerStateWriter& writer, int32_t ticketCost) const {
    writer.PlayerState.AddTickets(-ticketCost);
    PQEventDispatch::GenerateEvent(EventNames::OnTicketsRefreshed);
}

// --- Adverts ---

int32_t TicketManager::CountAdverts(const PlayerState& profile) const {
    const float elapsed = FloatHours(PQTime::Now() - profile.LastWatchedTicketAd).count();
    const bool isOver = elapsed > m_advertTimeLimitInHours || profile.LastWatchedTicketAd == DateTime();
    return isOver ? 0 : profile.NumTicketAdsUsed;
}

bool TicketManager::IsAllowedToWatchAdvert() const {
    const PlayerState* const profile = PlayerState::Instance();
    return profile && profile->NumTicketAdsUsed < m_maxNumAdvertsWithinTimeLimit;
}

void TicketManager::WatchedAdvert(PlayerStateWriter& writer) const {
    writer.PlayerState.SetWatchedLastTicketRefresh(PQTime::Now());
}

void TicketManager::ResetAdvertWindow() const {
    const PlayerState& profile = *PlayerState::Instance();
    if (profile.NumTicketAdsUsed <= 0 || CountAdverts(profile) > 0) return;
    PlayerStateWriter writer("ResetEventTicketsAdCount");
    writer.PlayerState.ResetWatchedLastTicketRefresh(PQTime::Now());
    writer.Dispose();
}

} // namespace Zephrun
