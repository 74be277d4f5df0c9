#include "screens/landing/MenuHud.h"

#include "platform/objects/Scene.h"
#include "profile/PlayerState.h"
#include "screens/store/RingStore.h"
#include "store/tickets/TicketManager.h"
#include "ui/commands/OpenPreviousMenuPage.h"
#include "ui/dialogs/TicketsConfirm.h"
#include "ui/dialogs/TicketsDialog.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

namespace Zephrun {

DESCRIBE(MenuHud, OverlayPage, Rings, KorrinRings, Tickets, BuyKorrinRings, BuyTickets, ShowTickets,
         ShowInbox, HideInbox, EnableInbox, DisableInbox, PushPreviousMenuPage, PopPreviousMenuPage,
         m_showTickets, m_hideTickets, m_hideInbox, m_disableInbox, m_enableInbox, m_backButton)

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

void MenuHud::Show(const Value& parameters) {
    OverlayPage::Show(parameters);
    if (MenuSystem::Instance()->CurrentPageID() == MenuPageIdentifier::leaderboards) HideInbox();
}

void MenuHud::HideComplete() {
    OverlayPage::HideComplete();
    ShowInbox();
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

void MenuHud::PushPreviousMenuPage(MenuPageIdentifier defaultPage) {
    auto* back = m_backButton ? m_backButton->Get<OpenPreviousMenuPage>() : nullptr;
    if (back) back->PushDefaultPage(defaultPage);
}

void MenuHud::PopPreviousMenuPage() {
    auto* back = m_backButton ? m_backButton->Get<OpenPreviousMenuPage>() : nullptr;
    if (back) back->PopDefaultPage();
}

} // namespace Zephrun
