#pragma once

#include "ui/pages/OverlayPage.h"

namespace Zephrun {

// The bar at the top of the menus. It shows the back button, the player's balances, and either the inbox
// button or the ticket counter.
class MenuHud : public OverlayPage {
    REFLECTED
public:
    void Show(const Value& parameters) override;
    void HideComplete() override;

    int32_t Rings() const;
    int32_t KorrinRings() const;
    int32_t Tickets() const;

    void BuyKorrinRings();
    void BuyTickets();

    void ShowTickets() { m_showTickets.Raise(); }
    void ShowInbox() { m_hideTickets.Raise(); }
    void HideInbox() { m_hideInbox.Raise(); }
    void EnableInbox() { m_enableInbox.Raise(); }
    void DisableInbox() { m_disableInbox.Raise(); }

    // Sets the page that the back button opens when there is no previous page.
    void PushPreviousMenuPage(MenuPageIdentifier defaultPage);
    void PopPreviousMenuPage();

private:
    EventList m_showTickets;
    EventList m_hideTickets;
    EventList m_hideInbox;
    EventList m_disableInbox;
    EventList m_enableInbox;
    Ref<Object> m_backButton; // has an OpenPreviousMenuPage component
};

} // namespace Zephrun
