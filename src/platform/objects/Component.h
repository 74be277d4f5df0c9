#pragma once

#include "platform/objects/Entity.h"
#include "platform/objects/Routine.h"
#include "platform/reflection/Describe.h"

namespace platform {

class Object;

// Behaviour or data attached to an object. A subclass overrides the hooks that it needs as `protected`, calls
// the base implementation first, and is registered with DESCRIBE.
class Component : public Entity {
    REFLECTED
public:
    // Subclasses may redeclare these to set their execution order. Lower numbers run first. FrameOrder
    // applies to both OnStep() and OnFrame().
    static constexpr int StartOrder = 0;
    static constexpr int FrameOrder = 0;
    static constexpr int LateOrder = 0;
    // The namespace in the class's full name.
    static constexpr std::string_view Namespace = {};

    Object& Owner() const { return *m_owner; }
    const std::string& Name() const;

    // The component's own flag, regardless of whether its object is active.
    bool IsEnabled() const { return m_isEnabled; }
    void SetEnabled(bool enabled);
    // True if the component is enabled and its object and all ancestors are active.
    bool IsActiveAndEnabled() const { return m_isActiveAndEnabled; }

    RoutineHandle StartRoutine(Routine routine);
    void StopRoutines();

    // Returns the component of this class on the same object, or null.
    template <class T>
    T* Get() const;

protected:
    // Makes the allocations that the first use would make; see Object::PrepareSubtree(). It may be called
    // before OnCreate(), several times, or never.
    virtual void OnPrepare() {}
    // Called once, at the first activation, after the whole scene or copied tree exists.
    virtual void OnCreate() {}
    // Called synchronously whenever IsActiveAndEnabled() changes.
    virtual void OnEnable() {}
    virtual void OnDisable() {}
    // Called once, before the first OnStep(), OnFrame() or OnLate().
    virtual void OnStart() {}
    virtual void OnStep() {}
    virtual void OnFrame() {}
    virtual void OnLate() {}
    // Called only if OnCreate() has run. Unloading the scene also calls it.
    virtual void OnDestroy() {}
    // Both are called on all components of active objects, including disabled components.
    virtual void OnSuspend(bool /*suspended*/) {}
    virtual void OnQuitting() {}
    // Called when the object or one of its ancestors is reparented. Also called when the component is added,
    // before all other hooks.
    virtual void OnParentChanged() {}

private:
    friend class CallList;
    friend class Engine;
    friend class Object;
    friend class RoutineScheduler;

    void RunCreationHook();
    // Recomputes IsActiveAndEnabled().
    // On a change, updates the call lists and runs OnEnable() or OnDisable().
    void Refresh();
    void RunStartHook();
    void AddToCallLists();
    void RemoveFromCallLists();
    void MarkForDestruction();
    void RunDestroyHooks();

    Object* m_owner = nullptr;
    Routine::promise_type* m_routines = nullptr;
    bool m_isEnabled = true;
    bool m_isActiveAndEnabled = false;
    bool m_isCreated = false;
    bool m_isStarted = false;
    bool m_isInCallLists = false;
    bool m_isBeingDestroyed = false; // the destroy hooks are running or have run
};

} // namespace platform
