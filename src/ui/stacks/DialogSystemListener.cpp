#include "ui/stacks/DialogSystemListener.h"

#include "platform/device/Device.h"
#include "shell/flow/PauseSystem.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"

namespace Zephrun {

DESCRIBE(DialogSystemListener, Component, m_onDialogSystemOpened, m_onDialogSystemClosed)

void DialogSystemListener::OnEnable() {
    DialogSystem::Instance()->OnSystemOpened.Add(this, &DialogSystemListener::DialogSystemOpenedHandler);
    DialogSystem::Instance()->OnSystemClosed.Add(this, &DialogSystemListener::DialogSystemClosedHandler);
}

void DialogSystemListener::OnDisable() {
    DialogSystem::Instance()->OnSystemOpened.Remove(this, &DialogSystemListener::DialogSystemOpenedHandler);
    DialogSystem::Instance()->OnSystemClosed.Remove(this, &DialogSystemListener::DialogSystemClosedHandler);
}

void DialogSystemListener::OnLate() {
    if (Device::Reachability() != Device::Network::None) return;
    DialogSystem& dialogs = *DialogSystem::Instance();
    constexpr DialogPageIdentifier network = DialogPageIdentifier::network;
    // The player cannot steer behind the dialog. During the offer of a revive, the run stands still anyway.
    // There is no quit button, because the runner may be in a tunnel.
    PauseSystem* pause = PauseSystem::Instance();
    if (pause && !pause->IsPaused() && !dialogs.IsPageOpen(DialogPageIdentifier::revive))
        pause->RequestPause(false);
    // A request during a transition would wait until the player closes the dialog that is opening.
    if (dialogs.IsTransitioning()) return;
    // Requested only once: a second request would drop the dialogs requested in between.
    if (!dialogs.IsPageOpen(network) && !dialogs.IsPageWaiting(network)) dialogs.ShowPage(network);
}

} // namespace Zephrun
