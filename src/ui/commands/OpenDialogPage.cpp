#include "ui/commands/OpenDialogPage.h"

#include "ui/stacks/DialogSystem.h"

DESCRIBE_ENUM(Zephrun::OpenDialogPage::OpeningBehaviour, Immediate, Enqueue, EnqueueAfterCurrent)

namespace Zephrun {

DESCRIBE(OpenDialogPage, Component, OpenPage, m_pageToOpen, m_openingBehaviour)

void OpenDialogPage::OpenPage() {
    if (!PageId(m_pageToOpen)) return;
    DialogSystem& dialogs = *DialogSystem::Instance();
    switch (m_openingBehaviour) {
    case OpeningBehaviour::Immediate:
        return dialogs.ShowPage(m_pageToOpen);
    case OpeningBehaviour::Enqueue:
        return dialogs.EnqueuePage(m_pageToOpen);
    case OpeningBehaviour::EnqueueAfterCurrent:
        return dialogs.EnqueuePageAfterCurrent(m_pageToOpen);
    }
}

} // namespace Zephrun
