#include "ui/dialogs/DialogShade.h"

#include "platform/interface/CanvasGroup.h"
#include "shell/time/TimeDelta.h"
#include "ui/stacks/DialogSystem.h"

namespace Zephrun {

DESCRIBE(DialogShade, Component)

void DialogShade::OnLate() {
    const DialogSystem& dialogs = *DialogSystem::Instance();
    const DialogPage* dialog = dialogs.CurrentPage();
    float& alpha = Get<CanvasGroup>()->alpha;
    if (!dialog) return; // it is loading, or the next one is
    if (dialog->IsClosing() && !dialogs.NextPageID())
        alpha = std::min(alpha, dialog->PageCanvasGroup()->alpha);
    else
        alpha = std::min(alpha + TimeDelta::Independent() / dialog->ShadeDuration(), 1.0f);
}

} // namespace Zephrun
