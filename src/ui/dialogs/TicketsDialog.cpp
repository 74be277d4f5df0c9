#include "ui/dialogs/TicketsDialog.h"

#include "profile/PlayerStateWriter.h"
#include "shell/text/PQLocalisedString.h"
#include "store/events/Event.h"
#include "store/tickets/TicketManager.h"
#include "store/vip/VipManager.h"
#include "ui/dialogs/TicketsConfirm.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"

namespace Zephrun {

DESCRIBE(TicketsDialog, DialogPage, TicketCount, RefillTickets, WatchAdvert, m_advertButton, m_refillText,
         m_buy1TicketText, m_buyTicketsText, m_enoughText, m_vipModeButton, m_ticketCountdownText,
         m_nextTicket, m_refillCost)

namespace {

struct CurrentEvent {
    std::shared_ptr<Event> s_currentEvent;
};

PQLocalisedString* LocalisedStringOf(const PropertyReference& reference) {
    const Entity* const target = reference.Target();
    if (const auto* object = dynamic_cast<const Object*>(target)) return object->Get<PQLocalisedString>();
    if (const auto* component = dynamic_cast<const Component*>(target))
        return component->Get<PQLocalisedString>();
    return nullptr;
}

} // namespace

void TicketsDialog::SetCurrentEvent(std::shared_ptr<Event> event) {
    Engine::State<CurrentEvent>().s_currentEvent = std::move(event);
}

void TicketsDialog::Show(const Value& parameters) {
    m_isShown = true;
    m_shownSeconds = -1;
    m_shownCost = m_shownNeeded = -1;
    DialogPage::Show(parameters);
}

void TicketsDialog::Hide() {
    m_isShown = false;
    DialogPage::Hide();
}

void TicketsDialog::OnFrame() {
    if (!m_isShown || TicketManager::IsNull() || !PlayerState::Instance()) return;
    RefreshTexts();
    m_vipModeButton.Set(!VipManager::IsVip());
    DialogSystem& dialogs = *DialogSystem::Instance();
    if (!dialogs.IsPageOpen(DialogPageIdentifier::tickets)) return;
    m_advertButton.Set(Vendor::CanPurchaseWithIncentivisedVideoAd() &&
                       TicketManager::Instance()->IsAllowedToWatchAdvert());
    if (!TicketManager::TicketsFull()) return UpdateCountdown();
    if (dialogs.IsTransitioning() || dialogs.IsPageOpen(DialogPageIdentifier::ticketsconfirm)) return;
    TicketsConfirm::SetRefilled(false);
    dialogs.EnqueuePage(DialogPageIdentifier::ticketsconfirm);
    Close();
}

void TicketsDialog::RefreshTexts() {
    const std::shared_ptr<Event>& event = Engine::State<CurrentEvent>().s_currentEvent;
    const int32_t needed = event ? event->Cost() - PlayerState::Instance()->Tickets : 0;
    m_refillText.Set(!event);
    m_buy1TicketText.Set(needed == 1);
    m_buyTicketsText.Set(needed > 1);
    m_enoughText.Set(event && needed <= 0);
    if (needed <= 1 || std::exchange(m_shownNeeded, needed) == needed) return;
    if (PQLocalisedString* const text = LocalisedStringOf(m_buyTicketsText)) text->FormatString(needed);
}

void TicketsDialog::UpdateCountdown() {
    const TicketManager& tickets = *TicketManager::Instance();
    const int64_t seconds =
        std::chrono::duration_cast<std::chrono::seconds>(tickets.GetTimeUntilNextTicket()).count();
    if (m_ticketCountdownText.IsValid() && std::exchange(m_shownSeconds, seconds) != seconds) {
        if (PQLocalisedString* const text = LocalisedStringOf(m_nextTicket))
            text->FormatString(Format("\n{0} : {1:D2}", seconds / 60 % 60, seconds % 60));
    }
    const std::pair count(PlayerState::Instance()->Tickets, tickets.MaxPlayerTickets());
    if (std::exchange(m_shownTickets, count) != count)
        m_ticketCount = Format("{0:,}/{1:,}", count.first, count.second);
    const int32_t cost = tickets.CalcRefillCost();
    if (std::exchange(m_shownCost, cost) != cost) m_refillCost.Set(cost);
}

// --- The buttons ---

void TicketsDialog::RefillTickets() {
    Vendor::PurchaseContext purchase(Vendor::ProductNames::TicketProductName);
    purchase.Quantity = TicketManager::Instance()->CalcRefillTicketsNumber();
    Close();
    Vendor::AttemptPurchase(
        std::move(purchase),
        [](bool success, PlayerStateWriter*, Vendor::VendorContext*) { return PurchaseComplete(success); });
}

bool TicketsDialog::PurchaseComplete(bool success) {
    if (success && TicketManager::TicketsFull()) {
        TicketsConfirm::SetRefilled(true);
        DialogSystem::Instance()->EnqueuePageAfterCurrent(DialogPageIdentifier::ticketsconfirm);
    }
    return true;
}

void TicketsDialog::WatchAdvert() {
    if (!Vendor::CanPurchaseWithIncentivisedVideoAd()) return;
    DialogSystem::Instance()->CloseAllPages();
    Vendor::PurchaseContext purchase(Vendor::ProductNames::TicketProductName);
    purchase.PayWithIncentivisedAd = true;
    Vendor::AttemptPurchase(std::move(purchase),
                            [](bool success, PlayerStateWriter* writer, Vendor::VendorContext*) {
                                if (success && TicketManager::NotNull())
                                    TicketManager::Instance()->WatchedAdvert(*writer);
                                return true;
                            });
}

} // namespace Zephrun
