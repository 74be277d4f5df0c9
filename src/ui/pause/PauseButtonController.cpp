/*
 * Deactivates the pause buttons that a search of the scenes finds and keeps them in the engine's
 * state, so that another instance can activate them again. Showing before any hiding does nothing.
 */
#include "ui/pause/PauseButtonController.h"

#include "platform/objects/Engine.h"
#include "platform/objects/Scene.h"
#include "ui/pause/PauseButton.h"

namespace Zephrun {

DESCRIBE(PauseButtonController, Component, HidePauseButtons, ShowPauseButtons)

namespace {

struct PauseButtonList {
    std::vector<Ref<PauseButton>> hiddenPauseButtons;
};

void SetListedPauseButtonsActive(bool active) {
    for (const Ref<PauseButton>& button : Engine::State<PauseButtonList>().hiddenPauseButtons) {
        // The list outlives the call that filled it, so each reference is checked first.
        if (button) button->Owner().SetActive(active);
    }
}

} // namespace

void PauseButtonController::HidePauseButtons() {
    const std::vector<PauseButton*> buttons = Scenes::FindAll<PauseButton>();
    // Replaces the earlier list.
    Engine::State<PauseButtonList>().hiddenPauseButtons.assign(buttons.begin(), buttons.end());
    SetListedPauseButtonsActive(false);
}

void PauseButtonController::ShowPauseButtons() { SetListedPauseButtonsActive(true); }

} // namespace Zephrun
