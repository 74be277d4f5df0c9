/*
 * Lets the network dialog quit the game through the engine.
 */
#include "publisher/dialogs/DialogNetWork.h"

#include "platform/objects/Engine.h"

namespace Zephrun {

DESCRIBE(DialogNetWork, Component, QuitApp)

void DialogNetWork::QuitApp() { Engine::Get().Quit(); }

} // namespace Zephrun
