/*
 * Creates the shared component on demand: whenever the static reference is empty, a new persistent
 * object is made to host it.
 */
#include "core/routines/PQCoroutine.h"

#include "platform/objects/Scene.h"

namespace Zephrun {

DESCRIBE(PQCoroutine, Component)

PQCoroutine& PQCoroutine::Instance() {
    static Ref<PQCoroutine> instance;
    if (!instance) {
        Object& host = Object::Make("PQCoroutine");
        Scenes::MakePersistent(host);
        instance = &host.Add<PQCoroutine>();
    }
    return *instance;
}

} // namespace Zephrun
