#pragma once

#include "core/systems/ProcessManager.h"
#include "platform/objects/Object.h"

namespace Zephrun {

// Logs both and destroys the later one's object.
void RefuseDuplicate(const Component* existing, const Component& duplicate);

// The base of every manager: the one component of its class, found from everywhere while its object lives.
//
//     class GameFlow : public MonoSingleton<GameFlow> {
//         REFLECTED
//     ...
//     DESCRIBE(GameFlow, MonoSingleton<GameFlow>, ...)
//
// An heir that overrides OnCreate or OnDestroy calls the base's form first.
template <class T>
class MonoSingleton : public Component, public ISystem {
public:
    // None before its creation hook and after its destruction.
    static T* Instance() { return s_instance.Get(); }
    static bool IsNull() { return !Instance(); }
    static bool NotNull() { return !IsNull(); }
    static Routine WaitOnInstance() {
        while (IsNull()) co_await NextFrame();
    }

    // The manager's object is gone when this returns.
    void DestroyInstance() {
        ProcessManager::UnregisterSystem(this);
        if (T* instance = Instance()) Object::DestroyNow(&instance->Owner());
    }

    void ProcessSystemAction(SystemAction, ISystemActionContext*) override {}

protected:
    void OnCreate() override {
        if (!ProcessManager::IsSystemNull<T>()) return RefuseDuplicate(Instance(), *this);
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
