/*
 * Switches the menu bar to the tickets when the page opens and back when it closes. The bar may
 * not have loaded by then, so m_showTickets holds the request and OnFrame retries it.
 */
#include "screens/events/TicketMenuPage.h"

#include "screens/landing/MenuHud.h"
#include "ui/loading/GuiPageRegistry.h"
#include "ui/stacks/MenuSystem.h"

namespace Zephrun {

DESCRIBE(TicketMenuPage, MenuPage)

namespace {

MenuHud* LoadedMenuBar() {
    return GuiPageRegistry::Instance()->GetGuiPageIfLoaded<MenuHud>(OverlayPageIdentifier::info);
}

} // namespace

void TicketMenuPage::Show(const Value& parameters) {
    m_showTickets = true;
    m_forcingPreviousMenu = false;
    ShowTickets();
    MenuPage::Show(parameters);
}

void TicketMenuPage::Hide() {
    if (MenuHud* const bar = LoadedMenuBar()) {
        // On the way to the events page, the bar keeps the tickets.
        if (MenuSystem::Instance()->NextPageID() != MenuPageIdentifier::events) bar->ShowInbox();
        if (std::exchange(m_forcingPreviousMenu, false)) bar->PopPreviousMenuPage();
    }
    MenuPage::Hide();
}

void TicketMenuPage::OnFrame() {
    MenuPage::OnFrame();
    // A request left over from a closed page must not change the bar under another page.
    if (MenuSystem::Instance()->CurrentPage() == this) ShowTickets();
}

void TicketMenuPage::ShowTickets() {
    MenuHud* const bar = m_showTickets ? LoadedMenuBar() : nullptr;
    if (!bar) return;
    m_showTickets = false;
    bar->ShowTickets();
    // With no page to go back to, the parent is pushed; the flag lets Hide remove it exactly once.
    if (MenuSystem::Instance()->CanMoveBack()) return;
    bar->PushPreviousMenuPage(ParentPage());
    m_forcingPreviousMenu = true;
}

} // namespace Zephrun
