#pragma once

#include "core/systems/SystemRef.h"

#include <functional>
#include <string_view>
#include <vector>

namespace Zephrun {

// The registry of the game's systems, keyed by name. The default name is the unqualified class name. Names
// are never removed and stay in the order in which they were added. A system can be registered and
// unregistered at any time, and its creator owns it.
class ProcessManager {
public:
    template <class T>
    static constexpr std::string_view NameOf() {
        constexpr std::string_view name = typeTag<T>.Name;
        constexpr std::size_t colon = name.rfind(':');
        return colon == name.npos ? name : name.substr(colon + 1);
    }

    // Registers the system under the name. Throws InvalidOperationError if another system holds the name,
    // unless `canReplace` is set (the new system replaces it) or `noException` is set (the old system stays).
    template <class T>
    static SystemRef<T> RegisterSystem(T* system, std::string_view systemName = NameOf<T>(),
                                       bool canReplace = false, bool noException = false) {
        const auto info = Register(system, systemName, canReplace, noException);
        if constexpr (std::is_base_of_v<ISystemUpdateable, T>) AddToUpdateList(info->System);
        return SystemRef<T>(info);
    }
    // Creates a T and registers it. It lives as long as the engine.
    template <class T>
    static SystemRef<T> RegisterSystem(std::string_view systemName = NameOf<T>(), bool canReplace = false,
                                       bool noException = false) {
        auto owned = std::make_unique<T>();
        T* const system = owned.get();
        TakeOwnership(std::move(owned));
        return RegisterSystem(system, systemName, canReplace, noException);
    }

    static void UnregisterSystem(std::string_view systemName);
    // Unregisters the system from all of its names.
    static void UnregisterSystem(const ISystem* system);
    template <class T>
    static void UnregisterSystem() {
        if (T* system = GetSystemRef<T>(NameOf<T>(), true).GetSafe()) UnregisterSystem(system);
    }

    static bool IsSystemNull(std::string_view systemName);
    template <class T>
    static bool IsSystemNull() {
        return IsSystemNull(NameOf<T>());
    }
    static bool IsSystemValid(std::string_view systemName) { return !IsSystemNull(systemName); }
    template <class T>
    static bool IsSystemValid() {
        return !IsSystemNull<T>();
    }

    // With `autoRegister`, the handle becomes valid as soon as a system is registered under the name. Without
    // it, a handle to an unknown name stays null forever.
    template <class T = ISystem>
    static SystemRef<T> GetSystemRef(std::string_view systemName = NameOf<T>(), bool autoRegister = false) {
        return SystemRef<T>(InfoOf(systemName, autoRegister));
    }
    template <class T>
    static T* GetSystem(std::string_view systemName = NameOf<T>(), bool autoRegister = false) {
        return GetSystemRef<T>(systemName, autoRegister).Get();
    }
    template <class T>
    static T* GetSystemSafe(std::string_view systemName = NameOf<T>(), bool autoRegister = false) {
        return GetSystemRef<T>(systemName, autoRegister).GetSafe();
    }

    static void ForEachSystem(const std::function<void(ISystem*, const SystemRef<>&)>& callback);
    static void ForEachSystemSafe(const std::function<void(ISystem*, const SystemRef<>&)>& callback);
    template <class T>
    static std::vector<T*> GetSystemsOfType() {
        std::vector<T*> systems;
        ForEachSystem([&](ISystem* system, const SystemRef<>&) {
            if (T* found = dynamic_cast<T*>(system)) systems.push_back(found);
        });
        return systems;
    }
    template <class T>
    static std::vector<SystemRef<>> GetSystemRefsOfType() {
        std::vector<SystemRef<>> handles;
        ForEachSystem([&](ISystem* system, const SystemRef<>& handle) {
            if (dynamic_cast<T*>(system)) handles.push_back(handle);
        });
        return handles;
    }

    // Sends the action to every system. An exception stops the loop and propagates to the caller.
    static void ProcessSystemAction(SystemAction action, ISystemActionContext* context = nullptr);
    static void OnUpdate(float delta);
    static void ForceReset();

private:
    static std::shared_ptr<SystemInfo> InfoOf(std::string_view systemName, bool autoRegister);
    static std::shared_ptr<SystemInfo> Register(ISystem* system, std::string_view systemName, bool canReplace,
                                                bool noException);
    static void AddToUpdateList(ISystem* system);
    static void TakeOwnership(std::unique_ptr<ISystem> system);
};

} // namespace Zephrun
