#include "ui/stacks/MenuSystem.h"

#include "core/events/PQEventDispatch.h"
#include "platform/interface/ScreenMemory.h"
#include "platform/objects/Engine.h"
#include "platform/world/KeptPicture.h"
#include "shell/flow/GameFlow.h"
#include "ui/pages/PageIdentifiers.h"

namespace Zephrun {

MenuSystem* MenuSystem::Instance() { return &Engine::State<MenuSystem>(); }

void MenuSystem::LeaveCurrentPage(MenuPageIdentifier defaultPage) {
    if (CanMoveBack()) {
        if (CanLeaveCurrentPage()) MoveToPreviousPage();
    } else if (PageId(defaultPage)) {
        MoveToPage(defaultPage, true);
    } else {
        MoveToPage(MenuPageIdentifier::settings);
    }
}

void MenuSystem::OnPageOpening() {
    ScreenMemory::Get().ForgetTapped(); // the menu bar stays, but its buttons now belong to this page
    PQEventDispatch::GenerateEvent(EventNames::MenuSystemPageOpening, *CurrentPage());
}
void MenuSystem::OnPageOpened() {
    PQEventDispatch::GenerateEvent(EventNames::MenuSystemPageOpened, *CurrentPage());
}
void MenuSystem::OnPageClosing() {
    if (NextPageID()) KeptPicture::Keep();
    PQEventDispatch::GenerateEvent(EventNames::MenuSystemPageClosing, *CurrentPage());
}
void MenuSystem::OnPageClosed() {
    PQEventDispatch::GenerateEvent(EventNames::MenuSystemPageClosed, *CurrentPage());
}
void MenuSystem::OnNoLongerEmpty() {
    if (!GameFlow::RunInProgress()) KeptPicture::Keep(); // the pause page lies over the run
    PQEventDispatch::GenerateEvent(EventNames::MenuSystemOpened);
}
void MenuSystem::OnEmpty() {
    KeptPicture::SetOpacity(0); // the next page may have failed to load
    PQEventDispatch::GenerateEvent(EventNames::MenuSystemClosed);
}

} // namespace Zephrun
