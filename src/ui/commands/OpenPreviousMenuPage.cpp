#include "ui/commands/OpenPreviousMenuPage.h"

#include "ui/stacks/MenuSystem.h"

namespace Zephrun {

DESCRIBE(OpenPreviousMenuPage, Component, OpenPage, PushDefaultPage, PopDefaultPage, GetDefaultPage,
         m_defaultPage)

void OpenPreviousMenuPage::OpenPage() { MenuSystem::Instance()->LeaveCurrentPage(m_defaultPage); }

void OpenPreviousMenuPage::PushDefaultPage(MenuPageIdentifier page) {
    m_prevDefaultPage = std::exchange(m_defaultPage, page);
}

void OpenPreviousMenuPage::PopDefaultPage() {
    m_defaultPage = std::exchange(m_prevDefaultPage, MenuPageIdentifier::None);
}

} // namespace Zephrun
