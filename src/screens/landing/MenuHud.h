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
    // A locked bar takes no touches.
    void SetLocked(bool isLocked) { m_isLocked = isLocked; }

    int32_t Rings() const;
    int32_t KorrinRings() const;
    int32_t Tickets() const;

    void BuyKorrinRings();
    void BuyTickets();

protected:
    void OnStart() override;
    void OnLate() override;

private:
    void Event_MenuSystemPageClosing(MenuPage&) { SetInteractable(false); }

    EventList m_showTickets;
    EventList m_hideTickets;
    EventList m_hideInbox;
    EventList m_disableInbox;
    EventList m_enableInbox;
    bool m_isLocked = false;
};

} // namespace Zephrun
