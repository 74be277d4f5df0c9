#include "ui/stacks/MenuSystem.h"

#include "core/events/PQEventDispatch.h"
#include "platform/objects/Engine.h"
#include "ui/pages/PageIdentifiers.h"

namespace Zephrun {

MenuSystem* MenuSystem::Instance() { return &Engine::State<MenuSystem>(); }

void MenuSystem::LeaveCurrentPage() {
    const MenuPage* page = CurrentPage();
    if (CanMoveBack()) {
        if (CanLeaveCurrentPage()) MoveToPreviousPage();
    } else if (page && PageId(page->ParentPage())) {
        MoveToPage(page->ParentPage(), true);
    } else {
        MoveToPage(MenuPageIdentifier::settings);
    }
}

void MenuSystem::OnPageOpening() {
    PQEventDispatch::GenerateEvent(EventNames::MenuSystemPageOpening, *CurrentPage());
}
void MenuSystem::OnPageOpened() {
    PQEventDispatch::GenerateEvent(EventNames::MenuSystemPageOpened, *CurrentPage());
}
void MenuSystem::OnPageClosing() {
    PQEventDispatch::GenerateEvent(EventNames::MenuSystemPageClosing, *CurrentPage());
}
void MenuSystem::OnPageClosed() {
    PQEventDispatch::GenerateEvent(EventNames::MenuSystemPageClosed, *CurrentPage());
}
void MenuSystem::OnNoLongerEmpty() { PQEventDispatch::GenerateEvent(EventNames::MenuSystemOpened); }
void MenuSystem::OnEmpty() { PQEventDispatch::GenerateEvent(EventNames::MenuSystemClosed); }

} // namespace Zephrun
