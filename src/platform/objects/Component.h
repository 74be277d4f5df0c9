#pragma once

#include "platform/objects/Entity.h"
#include "platform/objects/Routine.h"
#include "platform/reflection/Describe.h"

namespace platform {

class Object;

// A piece of behaviour or data on an object. An heir overrides the calls that it needs, under `protected`,
// calls the base's form first, and is listed with DESCRIBE.
class Component : public Entity {
    REFLECTED
public:
    // Heirs may declare numbers of their own: lower ones first in the start hooks, the frame calls and the
    // late calls.
    static constexpr int StartOrder = 0;
    static constexpr int FrameOrder = 0;
    static constexpr int LateOrder = 0;
    // The namespace in the class's full name.
    static constexpr std::string_view Namespace = {};

    Object& Owner() const { return *m_owner; }
    const std::string& Name() const;

    // The component's own switch.
    bool IsEnabled() const { return m_isEnabled; }
    void SetEnabled(bool enabled);
    // Switched on, on an object that is active with all its parents.
    bool IsActiveAndEnabled() const { return m_isActiveAndEnabled; }

    RoutineHandle StartRoutine(Routine routine);
    void StopRoutines();

    // The component of a class on the same object, or none.
    template <class T>
    T* Get() const;

protected:
    // Once, at the first activation, when the whole scene or copied tree exists.
    virtual void OnCreate() {}
    // At every change of IsActiveAndEnabled(), inside the call that changes it.
    virtual void OnEnable() {}
    virtual void OnDisable() {}
    // Once, before the first step, frame or late call.
    virtual void OnStart() {}
    virtual void OnStep() {}
    virtual void OnFrame() {}
    virtual void OnLate() {}
    // Whenever OnCreate() has run, also when the scene is unloaded.
    virtual void OnDestroy() {}
    // Both come to all components of active objects, also to those that are switched off.
    virtual void OnSuspend(bool /*suspended*/) {}
    virtual void OnQuitting() {}
    // The object has got another parent, or one further up has. Comes also when the component is added,
    // before all other hooks.
    virtual void OnParentChanged() {}

private:
    friend class CallList;
    friend class Engine;
    friend class Object;
    friend class RoutineScheduler;

    void RunCreationHook();
    // Brings the hooks and the frame's calls in line with the switches.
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
    bool m_isBeingDestroyed = false; // its last hooks run or have run
};

} // namespace platform
