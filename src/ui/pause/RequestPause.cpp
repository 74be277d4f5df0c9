/*
 * Forwards the buttons' presses to PauseSystem as requests and keeps no state of its own. Without
 * a PauseSystem the presses do nothing.
 */
#include "ui/pause/RequestPause.h"

#include "shell/flow/PauseSystem.h"

namespace Zephrun {

DESCRIBE(RequestPause, Component, Pause, Unpause, Quit)

void RequestPause::Pause() {
    if (PauseSystem* pause = PauseSystem::Instance()) pause->RequestPause(true);
}

void RequestPause::Unpause() {
    if (PauseSystem* pause = PauseSystem::Instance()) pause->RequestUnpause();
}

void RequestPause::Quit() {
    if (PauseSystem* pause = PauseSystem::Instance()) pause->RequestQuit();
}

} // namespace Zephrun
