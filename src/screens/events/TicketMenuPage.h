#pragma once

#include "ui/pages/MenuPage.h"

namespace Zephrun {

// A menu page during which the menu bar shows the event tickets in place of the inbox.
class TicketMenuPage : public MenuPage {
    REFLECTED
public:
    void Show(const Value& parameters) override;
    void Hide() override;

protected:
    void OnFrame() override;
    // Where the back button leads if the page was opened without a previous page.
    virtual MenuPageIdentifier ParentPage() const { return MenuPageIdentifier::landing; }

private:
    void ShowTickets();

    bool m_showTickets = false; // until the menu bar has loaded
    bool m_forcingPreviousMenu = false;
};

} // namespace Zephrun
