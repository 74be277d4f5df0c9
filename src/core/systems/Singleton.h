#pragma once

#include "core/Platform.h"

namespace Zephrun {

// For a component that is found from everywhere but is no system: the registry does not know it, and of
// several the last one made counts. Managers are MonoSingletons.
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
