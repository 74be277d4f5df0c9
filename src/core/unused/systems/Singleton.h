#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Global access to a component that is not a system. It is not registered with ProcessManager, and the most
// recently constructed instance wins. Managers use MonoSingleton instead.
template <class T>
class Singleton : public Component {
public:
    static T* Instance() { return static_cast<T*>(s_instance.Get()); }
    static Routine WaitOnInstance() {
        while (!Instance()) co_await NextFrame();
    }

protected:
    Singleton() { s_instance = this; }

private:
    static inline Ref<Component> s_instance;
};

} // namespace Zephrun
