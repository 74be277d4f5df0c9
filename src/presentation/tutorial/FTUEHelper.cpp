/*
 * Exposes the tutorial's commands by name to buttons and bindings, and passes them on to GameFlow
 * and FTUEManager without keeping any state.
 */
#include "presentation/tutorial/FTUEHelper.h"

#include "presentation/tutorial/FTUEManager.h"
#include "shell/flow/GameFlow.h"

namespace Zephrun {

DESCRIBE(FTUEHelper, Component, StartGame, ResetFTUETutorials, SkipFTUE, IsReplayRequested, CanRequestReplay)

void FTUEHelper::StartGame() {
    // Without a GameFlow the button does nothing.
    if (GameFlow* flow = GameFlow::Instance()) flow->GameStartSelected(RunType::FreeRun, nullptr);
}

void FTUEHelper::ResetFTUETutorials() { FTUEManager::ResetFTUETutorials(); }
void FTUEHelper::SkipFTUE() { FTUEManager::SkipFTUETutorials(); }
bool FTUEHelper::IsReplayRequested() const { return FTUEManager::IsReplayRequested(); }

} // namespace Zephrun
