#pragma once

#include <cstdint>

namespace Zephrun {

// A stage in the application's life cycle that is broadcast to every registered system.
enum class SystemAction : int32_t {
    Configure = 0,
    Initialise = 1,
    Shutdown = 2,
    AppInitialise = 3,
    AppShutdown = 4
};

// Optional data for a SystemAction. No action uses it yet.
class ISystemActionContext {
public:
    virtual ~ISystemActionContext() = default;
};

// The interface of everything that can be registered with ProcessManager.
class ISystem {
public:
    virtual ~ISystem() = default;
    virtual void ProcessSystemAction(SystemAction action, ISystemActionContext* context) = 0;
};

// A system that ProcessManager::OnUpdate updates.
class ISystemUpdateable : public ISystem {
public:
    virtual void OnUpdate(float deltaTime) = 0;
};

} // namespace Zephrun
