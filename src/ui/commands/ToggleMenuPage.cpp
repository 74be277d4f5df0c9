#include "ui/commands/ToggleMenuPage.h"

#include "ui/stacks/MenuSystem.h"

namespace Zephrun {

DESCRIBE(ToggleMenuPage, Component, OpenPage, m_pageToOpen, m_replaceCurrent, m_defaultPreviousPage)

void ToggleMenuPage::OpenPage() {
    if (!PageId(m_pageToOpen)) return;
    MenuSystem& menus = *MenuSystem::Instance();
    const MenuPage* shown = menus.CurrentPage();
    if (shown && shown->Id() == m_pageToOpen)
        menus.LeaveCurrentPage(m_defaultPreviousPage);
    else
        menus.MoveToPage(m_pageToOpen, m_replaceCurrent);
}

} // namespace Zephrun
