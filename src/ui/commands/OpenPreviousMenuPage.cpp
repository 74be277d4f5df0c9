#include "ui/commands/OpenPreviousMenuPage.h"

#include "ui/stacks/MenuSystem.h"

namespace Zephrun {

DESCRIBE(OpenPreviousMenuPage, Component, OpenPage)

void OpenPreviousMenuPage::OpenPage() { MenuSystem::Instance()->LeaveCurrentPage(); }

} // namespace Zephrun
