#include "ui/commands/CloseDialogPage.h"

#include "ui/stacks/DialogSystem.h"

namespace Zephrun {

DESCRIBE(CloseDialogPage, Component, ClosePage, m_closeAllDialogs)

void CloseDialogPage::ClosePage() {
    DialogSystem& dialogs = *DialogSystem::Instance();
    if (m_closeAllDialogs)
        dialogs.CloseAllPages();
    else
        dialogs.CloseCurrentPage();
}

} // namespace Zephrun
