#pragma once

#include "ui/pages/OverlayPage.h"

namespace Zephrun {

// The bar above the menus: the player's balances, the way back, and one place that the inbox badge and the
// ticket counter share.
class MenuHud : public OverlayPage {
    REFLECTED
public:
    void Show(const Value& parameters) override;
    void HideComplete() override;

    int32_t Rings() const;
    int32_t KorrinRings() const;
    int32_t Tickets() const;

    void BuyTickets();

    void ShowTickets() { m_showTickets.Raise(); }
    void ShowInbox() { m_hideTickets.Raise(); }
    void HideInbox() { m_hideInbox.Raise(); }
    void EnableInbox() { m_enableInbox.Raise(); }
    void DisableInbox() { m_disableInbox.Raise(); }

    // Where the way back leads while there is no page before the current one.
    void PushPreviousMenuPage(MenuPageIdentifier defaultPage);
    void PopPreviousMenuPage();

private:
    EventList m_showTickets;
    EventList m_hideTickets;
    EventList m_hideInbox;
    EventList m_disableInbox;
    EventList m_enableInbox;
    Ref<Object> m_backButton; // has an OpenPreviousMenuPage
};

} // namespace Zephrun
