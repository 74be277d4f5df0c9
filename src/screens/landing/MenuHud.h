#pragma once

#include "ui/pages/MenuPage.h"
#include "ui/pages/OverlayPage.h"

namespace Zephrun {

// The bar at the top of the menus. It shows the back button, the player's balances, and either the inbox
// button or the ticket counter. MenuBarController opens and closes it.
class MenuHud : public OverlayPage {
    REFLECTED
public:
    // Shows what the page declares.
    void AdaptTo(const MenuPage& page);
    // The bar takes input only while the menu page below it does.
    bool AllowsInput() const override;

    int32_t Rings() const;
    int32_t KorrinRings() const;
    int32_t Tickets() const;

    void BuyKorrinRings();
    void BuyTickets();

private:
    EventList m_showTickets;
    EventList m_hideTickets;
    EventList m_hideInbox;
    EventList m_disableInbox;
    EventList m_enableInbox;
};

} // namespace Zephrun
