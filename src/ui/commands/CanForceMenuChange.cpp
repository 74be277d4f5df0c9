#include "ui/commands/CanForceMenuChange.h"

#include "presentation/tutorial/FTUEManager.h"
#include "shell/flow/GameFlow.h"
#include "ui/stacks/DialogSystem.h"

namespace Zephrun {

bool CanForceMenuChange::ShouldChangeMenu() {
    return !DialogSystem::Instance()->CurrentPage() && !FTUEManager::IsFTUEActive() &&
           !GameFlow::RunInitingOrInProgress();
}

} // namespace Zephrun
