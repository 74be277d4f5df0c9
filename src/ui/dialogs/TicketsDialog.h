#pragma once

#include "store/Vendor.h"
#include "ui/binding/PropertyReference.h"
#include "ui/pages/DialogPage.h"

namespace Zephrun {

class Event;
class PQLocalisedString;

// The dialog "tickets", which sells event tickets. Once the tickets are full, "ticketsconfirm" takes its
// place.
class TicketsDialog : public DialogPage {
    REFLECTED
public:
    // The event that they are bought for; none for a plain refill.
    static void SetCurrentEvent(std::shared_ptr<Event> event);

    void Show(const Value& parameters) override;
    void Hide() override;

    // The player's tickets and their limit, such as "3/8".
    const std::string& TicketCount() const { return m_ticketCount; }

    // --- The buttons ---
    void RefillTickets();
    void WatchAdvert();

protected:
    void OnFrame() override;

private:
    static bool PurchaseComplete(bool success);
    void RefreshTexts();
    void UpdateCountdown();

    // Whether these are shown.
    PropertyReference m_advertButton;
    PropertyReference m_refillText;
    PropertyReference m_buy1TicketText;
    PropertyReference m_buyTicketsText; // its object has the localised text for the number
    PropertyReference m_enoughText;     // the missing tickets have come while the dialog was open
    PropertyReference m_vipModeButton;

    PropertyReference m_ticketCountdownText;
    PropertyReference m_nextTicket; // its object has the localised text for the time
    PropertyReference m_refillCost;

    bool m_isShown = false;
    // What the texts show. They are only rebuilt when these change.
    int64_t m_shownSeconds = -1;
    int32_t m_shownCost = -1;
    int32_t m_shownNeeded = -1;
    std::pair<int32_t, int32_t> m_shownTickets;
    std::string m_ticketCount;
};

} // namespace Zephrun
