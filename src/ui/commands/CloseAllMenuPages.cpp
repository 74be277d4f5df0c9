#include "ui/commands/CloseAllMenuPages.h"

#include "ui/stacks/MenuSystem.h"

namespace Zephrun {

DESCRIBE(CloseAllMenuPages, Component, CloseAllPages)

void CloseAllMenuPages::CloseAllPages() { MenuSystem::Instance()->CloseAllPages(); }

} // namespace Zephrun
