#include "screens/landing/MenuHud.h"

#include "platform/objects/Scene.h"
#include "profile/PlayerState.h"
#include "screens/store/RingStore.h"
#include "store/tickets/TicketManager.h"
#include "ui/commands/OpenPreviousMenuPage.h"
#include "ui/dialogs/TicketsConfirm.h"
#include "ui/dialogs/TicketsDialog.h"
#include "ui/loading/GuiPageRegistry.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

namespace Zephrun {

DESCRIBE(MenuHud, OverlayPage, Rings, KorrinRings, Tickets, BuyKorrinRings, BuyTickets, ShowTickets,
         ShowInbox, HideInbox, EnableInbox, DisableInbox, PushPreviousMenuPage, PopPreviousMenuPage,
         m_backButton, m_showTickets, m_hideTickets, m_hideInbox, m_disableInbox, m_enableInbox)

MenuHud* MenuHud::Instance() {
    return GuiPageRegistry::Instance()->GetGuiPageIfLoaded<MenuHud>(OverlayPageIdentifier::info);
}

int32_t MenuHud::Rings() const {
    const PlayerState* profile = PlayerState::Instance();
    return profile ? profile->Rings : 0;
}
int32_t MenuHud::KorrinRings() const {
    const PlayerState* profile = PlayerState::Instance();
    return profile ? profile->KorrinRings() : 0;
}
int32_t MenuHud::Tickets() const {
    const PlayerState* profile = PlayerState::Instance();
    return profile ? profile->Tickets : 0;
}

void MenuHud::AdaptTo(const MenuPage& page) {
    PushPreviousMenuPage(page.ParentPage());
    page.ShownMenuBar() == MenuPage::MenuBar::Tickets ? ShowTickets() : ShowInbox();
    if (page.ShownMenuBar() == MenuPage::MenuBar::WithoutInbox) HideInbox();
}

void MenuHud::PushPreviousMenuPage(MenuPageIdentifier defaultPage) {
    if (m_backButton) m_backButton->PushDefaultPage(defaultPage);
}

void MenuHud::PopPreviousMenuPage() {
    if (m_backButton) m_backButton->PopDefaultPage();
}

bool MenuHud::AllowsInput() const {
    const MenuPage* page = MenuSystem::Instance()->CurrentPage();
    return OverlayPage::AllowsInput() && page && TakesInput(page->Owner());
}

void MenuHud::BuyKorrinRings() {
    if (auto* store = Scenes::FindFirst<RingStore>())
        store->OpenKorrinRingTab();
    else
        MenuSystem::Instance()->MoveToPageWithData(MenuPageIdentifier::ringstore, false, Value::Of(true));
}

void MenuHud::BuyTickets() {
    if (TicketManager::TicketsFull()) {
        TicketsConfirm::SetRefilled(false);
        DialogSystem::Instance()->ShowPage(DialogPageIdentifier::ticketsconfirm);
    } else {
        TicketsDialog::SetCurrentEvent(nullptr);
        DialogSystem::Instance()->ShowPage(DialogPageIdentifier::tickets);
    }
}

} // namespace Zephrun
