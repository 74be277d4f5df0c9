#include "ui/commands/OpenPreviousMenuPage.h"

#include "ui/stacks/MenuSystem.h"

namespace Zephrun {

DESCRIBE(OpenPreviousMenuPage, Component, OpenPage, GetDefaultPage, m_defaultPage)

void OpenPreviousMenuPage::OpenPage() { MenuSystem::Instance()->LeaveCurrentPage(m_defaultPage); }

} // namespace Zephrun
