#include "ui/commands/CloseOverlayPage.h"

#include "ui/stacks/OverlaySystem.h"

namespace Zephrun {

DESCRIBE(CloseOverlayPage, Component, ClosePage, m_pageToClose)

void CloseOverlayPage::ClosePage() {
    if (PageId(m_pageToClose)) OverlaySystem::Instance()->HidePage(m_pageToClose);
}

} // namespace Zephrun
