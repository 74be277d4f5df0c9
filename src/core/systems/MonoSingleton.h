#pragma once

#include "core/systems/ProcessManager.h"
#include "platform/objects/Object.h"

namespace Zephrun {

// Logs both components as an error and destroys the duplicate's object.
void RejectDuplicate(const Component* existing, const Component& duplicate);

// The base class of managers: a component with a single instance, which is registered with ProcessManager and
// is globally accessible while its object exists. A second instance destroys its own object.
//
//     class GameFlow : public MonoSingleton<GameFlow> {
//         REFLECTED
//     ...
//     DESCRIBE(GameFlow, MonoSingleton<GameFlow>, ...)
//
// A subclass that overrides OnCreate or OnDestroy must call the base method first.
template <class T>
class MonoSingleton : public Component, public ISystem {
public:
    // Returns null before OnCreate and after OnDestroy.
    static T* Instance() { return s_instance.Get(); }
    static bool IsNull() { return !Instance(); }
    static bool NotNull() { return !IsNull(); }
    static Routine WaitOnInstance() {
        while (IsNull()) co_await NextFrame();
    }

    // Destroys the manager's object immediately, not at the end of the frame.
    void DestroyInstance() {
        ProcessManager::UnregisterSystem(this);
        if (T* instance = Instance()) Object::DestroyNow(&instance->Owner());
    }

    void ProcessSystemAction(SystemAction, ISystemActionContext*) override {}

protected:
    void OnCreate() override {
        if (!ProcessManager::IsSystemNull<T>()) return RejectDuplicate(Instance(), *this);
        ProcessManager::RegisterSystem(static_cast<T*>(this));
        s_instance = static_cast<T*>(this);
    }
    void OnDestroy() override {
        if (Instance() != this) return;
        ProcessManager::UnregisterSystem(this);
        s_instance = nullptr;
    }

private:
    static inline Ref<T> s_instance;
};

} // namespace Zephrun
