#include "ui/dialogs/DialogShade.h"

#include "platform/interface/CanvasGroup.h"
#include "shell/time/TimeDelta.h"
#include "ui/stacks/DialogSystem.h"

namespace Zephrun {

DESCRIBE(DialogShade, Component, m_duration)

void DialogShade::OnLate() {
    const DialogSystem& dialogs = *DialogSystem::Instance();
    const DialogPage* dialog = dialogs.CurrentPage();
    float& alpha = Get<CanvasGroup>()->alpha;
    if (dialog && dialog->IsClosing() && !dialogs.NextPageID())
        alpha = std::min(alpha, dialog->PageCanvasGroup()->alpha);
    else if (!dialogs.Empty())
        alpha = std::min(alpha + TimeDelta::Independent() / m_duration, 1.0f);
}

} // namespace Zephrun
