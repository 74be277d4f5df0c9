#include "ui/commands/ToggleMenuPage.h"

#include "ui/stacks/MenuSystem.h"

namespace Zephrun {

DESCRIBE(ToggleMenuPage, Component, OpenPage, m_pageToOpen, m_replaceCurrent)

void ToggleMenuPage::OpenPage() {
    if (!PageId(m_pageToOpen)) return;
    MenuSystem& menus = *MenuSystem::Instance();
    const MenuPage* shown = menus.CurrentPage();
    if (shown && shown->Id() == m_pageToOpen)
        menus.LeaveCurrentPage();
    else
        menus.MoveToPage(m_pageToOpen, m_replaceCurrent);
}

} // namespace Zephrun
