#include "ui/stacks/DialogSystemListener.h"

#include "platform/device/Device.h"
#include "shell/flow/GameFlow.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

namespace Zephrun {

DESCRIBE(DialogSystemListener, Component, m_onDialogSystemOpened, m_onDialogSystemClosed)

namespace {

// From the request for a run until its results open.
bool IsPlayerInRun() {
    const GameFlow* flow = GameFlow::Instance();
    const MenuSystem& menus = *MenuSystem::Instance();
    return flow &&
           (flow->RunIniting() || menus.Empty() || menus.CurrentPageID() == MenuPageIdentifier::pause);
}

} // namespace

void DialogSystemListener::OnEnable() {
    DialogSystem::Instance()->OnSystemOpened.Add(this, &DialogSystemListener::DialogSystemOpenedHandler);
    DialogSystem::Instance()->OnSystemClosed.Add(this, &DialogSystemListener::DialogSystemClosedHandler);
}

void DialogSystemListener::OnDisable() {
    DialogSystem::Instance()->OnSystemOpened.Remove(this, &DialogSystemListener::DialogSystemOpenedHandler);
    DialogSystem::Instance()->OnSystemClosed.Remove(this, &DialogSystemListener::DialogSystemClosedHandler);
}

void DialogSystemListener::OnLate() {
    if (Device::Reachability() != Device::Network::None || IsPlayerInRun()) return;
    DialogSystem& dialogs = *DialogSystem::Instance();
    constexpr DialogPageIdentifier network = DialogPageIdentifier::network;
    // A request during a transition would wait until the player closes the dialog that is opening.
    if (dialogs.IsTransitioning()) return;
    // Requested only once: a second request would drop the dialogs requested in between.
    if (!dialogs.IsPageOpen(network) && !dialogs.IsPageWaiting(network)) dialogs.ShowPage(network);
}

} // namespace Zephrun
