#include "screens/landing/MenuBarController.h"

#include "core/events/PQEventDispatch.h"
#include "screens/landing/MenuHud.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/OverlaySystem.h"

namespace Zephrun {

DESCRIBE(MenuBarController, Component, Event_MenuSystemPageOpening, Event_MenuSystemClosed)

namespace {

OverlayPageIdentifier FindOverlay(MenuPage::MenuBar bar) {
    switch (bar) {
    case MenuPage::MenuBar::None:
        return OverlayPageIdentifier::None;
    case MenuPage::MenuBar::Results:
        return OverlayPageIdentifier::info_results;
    default:
        return OverlayPageIdentifier::info;
    }
}

void HideAllBut(OverlayPageIdentifier shown) {
    for (const auto bar : {OverlayPageIdentifier::info, OverlayPageIdentifier::info_results}) {
        if (bar != shown) OverlaySystem::Instance()->HidePage(bar);
    }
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
    const OverlayPageIdentifier shown = FindOverlay(page.ShownMenuBar());
    HideAllBut(shown);
    if (!PageId(shown)) return;
    OverlaySystem::Instance()->ShowPage(shown, [page = Ref<MenuPage>(&page)](OverlayPage& bar) {
        if (page) static_cast<MenuHud&>(bar).AdaptTo(*page);
    });
}

void MenuBarController::Event_MenuSystemClosed() { HideAllBut(OverlayPageIdentifier::None); }

} // namespace Zephrun
