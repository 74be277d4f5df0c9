#include "ui/commands/OpenOverlayPage.h"

#include "ui/stacks/OverlaySystem.h"

namespace Zephrun {

DESCRIBE(OpenOverlayPage, Component, OpenPage, m_pageToOpen)

void OpenOverlayPage::OpenPage() {
    if (PageId(m_pageToOpen)) OverlaySystem::Instance()->ShowPage(m_pageToOpen);
}

} // namespace Zephrun
