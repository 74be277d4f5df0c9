#include "screens/landing/MenuBarController.h"

#include "core/events/PQEventDispatch.h"
#include "screens/landing/MenuHud.h"
#include "ui/loading/GuiPageRegistry.h"
#include "ui/stacks/OverlaySystem.h"

namespace Zephrun {

DESCRIBE(MenuBarController, Component, Event_MenuSystemPageOpening, Event_MenuSystemClosed)

namespace {

void Show(MenuPage::MenuBar bar) {
    using enum MenuPage::MenuBar;
    const auto showOrHide = [](OverlayPageIdentifier page, bool isShown) {
        OverlaySystem& overlays = *OverlaySystem::Instance();
        isShown ? overlays.ShowPage(page) : overlays.HidePage(page);
    };
    showOrHide(OverlayPageIdentifier::info, bar != None && bar != Results);
    showOrHide(OverlayPageIdentifier::info_results, bar == Results);
}

} // namespace

void MenuBarController::OnStart() {
    Component::OnStart();
    PQEventDispatch::RegisterInterest(EventNames::MenuSystemPageOpening, this);
    PQEventDispatch::RegisterInterest(EventNames::MenuSystemClosed, this);
}

void MenuBarController::OnDestroy() {
    PQEventDispatch::UnregisterAllInterests(this);
    Component::OnDestroy();
}

void MenuBarController::Event_MenuSystemPageOpening(MenuPage& page) {
    auto* bar = GuiPageRegistry::Instance()->GetGuiPageIfLoaded<MenuHud>(OverlayPageIdentifier::info);
    if (bar) bar->AdaptTo(page);
    Show(page.ShownMenuBar());
}

void MenuBarController::Event_MenuSystemClosed() { Show(MenuPage::MenuBar::None); }

} // namespace Zephrun
