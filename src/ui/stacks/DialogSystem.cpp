#include "ui/stacks/DialogSystem.h"

#include "platform/objects/Engine.h"

namespace Zephrun {

DialogSystem* DialogSystem::Instance() { return &Engine::State<DialogSystem>(); }

} // namespace Zephrun
