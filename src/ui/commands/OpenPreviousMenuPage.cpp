#include "ui/commands/OpenPreviousMenuPage.h"

#include "platform/objects/Scene.h"
#include "ui/stacks/MenuSystem.h"

namespace Zephrun {

DESCRIBE(OpenPreviousMenuPage, Component, OpenPage, PushDefaultPage, PopDefaultPage, GetDefaultPage,
         m_defaultPage, m_prevDefaultPage)

void OpenPreviousMenuPage::OpenPage() { MenuSystem::Instance()->LeaveCurrentPage(m_defaultPage); }

void OpenPreviousMenuPage::OpenPreviousPage() {
    if (auto* back = Scenes::FindFirst<OpenPreviousMenuPage>()) back->OpenPage();
}

} // namespace Zephrun
