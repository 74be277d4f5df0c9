#pragma once

#include "ui/pages/MenuPage.h"
#include "ui/pages/OverlayPage.h"

namespace Zephrun {

class OpenPreviousMenuPage;

// The bar at the top of the menus. It shows the back button, the player's balances, and either the inbox
// button or the ticket counter. MenuBarController opens and closes it.
class MenuHud : public OverlayPage {
    REFLECTED
public:
    // Null while the bar is not loaded.
    static MenuHud* Instance();

    // Shows what the page declares.
    void AdaptTo(const MenuPage& page);

    // The inbox button and the ticket counter share one place.
    void ShowTickets() { m_showTickets.Raise(); }
    void ShowInbox() { m_hideTickets.Raise(); }
    void HideInbox() { m_hideInbox.Raise(); }
    void EnableInbox() { m_enableInbox.Raise(); }
    void DisableInbox() { m_disableInbox.Raise(); }

    // Where the back button leads if there is no previous page. See OpenPreviousMenuPage.
    void PushPreviousMenuPage(MenuPageIdentifier defaultPage);
    void PopPreviousMenuPage();

    // The bar takes input only while the menu page below it does.
    bool AllowsInput() const override;

    int32_t Rings() const;
    int32_t KorrinRings() const;
    int32_t Tickets() const;

    void BuyKorrinRings();
    void BuyTickets();

private:
    Ref<OpenPreviousMenuPage> m_backButton;
    EventList m_showTickets;
    EventList m_hideTickets;
    EventList m_hideInbox;
    EventList m_disableInbox;
    EventList m_enableInbox;
};

} // namespace Zephrun
