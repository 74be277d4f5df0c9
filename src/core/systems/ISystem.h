#pragma once

#include <cstdint>

namespace Zephrun {

// A step in the application's life, told to every registered system.
enum class SystemAction : int32_t {
    Configure = 0,
    Initialise = 1,
    Shutdown = 2,
    AppInitialise = 3,
    AppShutdown = 4
};

// What may come with an action. Nothing does so far.
class ISystemActionContext {
public:
    virtual ~ISystemActionContext() = default;
};

// Anything that the registry can hold.
class ISystem {
public:
    virtual ~ISystem() = default;
    virtual void ProcessSystemAction(SystemAction action, ISystemActionContext* context) = 0;
};

// A system that the registry can tick.
class ISystemUpdateable : public ISystem {
public:
    virtual void OnUpdate(float deltaTime) = 0;
};

} // namespace Zephrun
