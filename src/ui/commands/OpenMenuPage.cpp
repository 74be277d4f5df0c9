#include "ui/commands/OpenMenuPage.h"

#include "ui/stacks/MenuSystem.h"

namespace Zephrun {

DESCRIBE(OpenMenuPage, Component, OpenPage, m_pageToOpen, m_replaceCurrent)

void OpenMenuPage::OpenPage() {
    if (PageId(m_pageToOpen)) MenuSystem::Instance()->MoveToPage(m_pageToOpen, m_replaceCurrent);
}

} // namespace Zephrun
