/*
 * Starts a countdown to quitting when the dialog is shown: the base page opens first, then a
 * routine waits and quits the engine.
 */
#include "publisher/dialogs/ZNLogutOutDialogs.h"

#include "core/objects/Utilities.h"
#include "platform/objects/Engine.h"

namespace Zephrun {

DESCRIBE(ZNLogutOutDialogs, DialogPage)

void ZNLogutOutDialogs::Show(const Value& parameters) {
    DialogPage::Show(parameters);
    StartRoutine(QuitSoon());
}

Routine ZNLogutOutDialogs::QuitSoon() {
    Routine wait = Utilities::WaitForRealSeconds(2);
    co_await wait;
    Engine::Get().Quit();
}

} // namespace Zephrun
