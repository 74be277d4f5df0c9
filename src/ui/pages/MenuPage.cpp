#include "ui/pages/MenuPage.h"

#include "platform/world/World.h"
#include "publisher/session/MarovoPlugin.h"
#include "shell/TagNames.h"
#include "shell/flow/GameFlow.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"
#include "ui/transitions/FadeTransition.h"
#include "ui/transitions/MenuBloomTransition.h"

DESCRIBE_ENUM(Zephrun::MenuPage::MenuBar, None, Full, WithoutInbox, Tickets, Results)

namespace Zephrun {

DESCRIBE(MenuPage, GuiPage, m_fadeTransition, m_menuBar, m_parentPage)

// The last picture of a page stays on the screen until the next one fades in, so it need not fade out.
MenuPage::MenuPage() : m_parentPage(MenuPageIdentifier::landing) {
    m_showDuration = 0.2f;
    m_hideDuration = 0;
}

void MenuPage::Show(const Value& parameters) {
    GuiPage::Show(parameters);
    MarovoPlugin::Instance().SetInitFinish();
}

void MenuPage::ShowComplete() {
    GuiPage::ShowComplete();
    if (!GameFlow::RunInProgress()) World::ForgetLastImage(); // the page covers it
}

void MenuPage::Hide() {
    GuiPage::Hide();
    MenuBloomTransition* bloom = MenuBloomTransition::Instance();
    if (m_fadeTransition && bloom) bloom->StartTransition(PageTransitionDelay(), false);
}

void MenuPage::Close() {
    MenuSystem& menus = *MenuSystem::Instance();
    if (menus.CanMoveBack())
        menus.MoveToPreviousPage();
    else
        menus.CloseAllPages();
}

void MenuPage::OnSuspend(bool suspended) {
    GuiPage::OnSuspend(suspended);
    if (suspended) StoreChanges(); // the device may end a suspended game without notice
}

void MenuPage::OnQuitting() {
    GuiPage::OnQuitting();
    StoreChanges();
}

bool MenuPage::AllowsInput() const { return GuiPage::AllowsInput() && DialogSystem::Instance()->Empty(); }

GuiPageTransition* MenuPage::GetTransition() const { return FadeTransition::Instance(); }

std::string_view MenuPage::CameraTagForCanvas() const { return TagNames::MenuCamera; }

} // namespace Zephrun
