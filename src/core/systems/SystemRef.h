#pragma once

#include "core/Platform.h"
#include "core/systems/ISystem.h"
#include "platform/Errors.h"

#include <memory>
#include <string>

namespace Zephrun {

// An entry of the registry: a name and the system currently registered under it, or null.
struct SystemInfo {
    std::string Name;
    ISystem* System = nullptr;
};

// A handle to store instead of a system pointer. It refers to the name, so it follows when the system is
// unregistered or replaced.
template <class T = ISystem>
class SystemRef {
public:
    explicit SystemRef(std::shared_ptr<const SystemInfo> info) : m_info(std::move(info)) {}

    const std::string& SystemName() const { return m_info->Name; }
    bool IsNull() const { return !m_info->System; }
    bool IsValid() const { return !IsNull(); }

    // Throws NullReferenceError if no system is registered. Returns null if the system is not a T.
    T* Get() const {
        if (IsNull()) throw NullReferenceError("System '" + SystemName() + "' is null");
        return GetSafe();
    }
    T* GetSafe() const { return dynamic_cast<T*>(m_info->System); }
    template <class Other>
    Other* Get() const {
        return SystemRef<Other>(m_info).Get();
    }
    template <class Other>
    Other* GetSafe() const {
        return SystemRef<Other>(m_info).GetSafe();
    }

    Routine WaitOnSystem() const { return WaitOn(*this); }

private:
    static Routine WaitOn(SystemRef system) {
        while (system.IsNull()) co_await NextFrame();
    }

    std::shared_ptr<const SystemInfo> m_info;
};

} // namespace Zephrun
