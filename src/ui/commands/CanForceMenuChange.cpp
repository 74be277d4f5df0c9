#include "ui/commands/CanForceMenuChange.h"

#include "presentation/tutorial/FTUEManager.h"
#include "shell/flow/GameFlow.h"
#include "ui/stacks/DialogSystem.h"

namespace Zephrun {

bool CanForceMenuChange::ShouldChangeMenu() {
    const GameFlow* flow = GameFlow::Instance();
    return !DialogSystem::Instance()->CurrentPage() && !FTUEManager::IsFTUEActive() &&
           !(flow && (flow->RunIniting() || flow->RunInProgress()));
}

} // namespace Zephrun
