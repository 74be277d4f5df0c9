/*
 * Takes a component through creation, enabling, start, per-frame calls and destruction. Refresh()
 * derives the active state from the flags and the owner, and a component enters the engine's call
 * lists only once its start has begun. State flags change before the matching hook runs, so a hook
 * that calls back into the component finds them up to date.
 */
#include "platform/objects/Component.h"

#include "platform/objects/Engine.h"
#include "platform/objects/Guarded.h"

namespace platform {

DESCRIBE_ROWS(Component, IsEnabled, SetEnabled)
const ClassInfo Component::s_class("Component", {}, nullptr, Described::rows);

const std::string& Component::Name() const { return m_owner->Name(); }

void Component::SetEnabled(bool enabled) {
    if (std::exchange(m_isEnabled, enabled) != enabled) Refresh();
}

RoutineHandle Component::StartRoutine(Routine routine) {
    return Engine::Get().Routines().Start(*this, std::move(routine));
}

void Component::StopRoutines() { RoutineScheduler::StopAll(*this); }

void Component::RunCreationHook() {
    if (m_isCreated || IsMarkedForDestruction()) return;
    m_isCreated = true;
    RunGuarded(*this, "OnCreate", [this] { OnCreate(); });
}

void Component::Refresh() {
    const bool isActiveAndEnabled =
        m_isCreated && !m_isBeingDestroyed && m_isEnabled && m_owner->IsActiveInHierarchy();
    if (isActiveAndEnabled == m_isActiveAndEnabled) return;
    m_isActiveAndEnabled = isActiveAndEnabled;
    if (!isActiveAndEnabled) {
        RemoveFromCallLists();
        RunGuarded(*this, "OnDisable", [this] { OnDisable(); });
        return;
    }
    // Before its start, the component waits in m_toStart until RunStartHooks() runs OnStart() and
    // lists it. Once started, it is listed directly when enabled again.
    if (m_isStarted)
        AddToCallLists();
    else
        Engine::Get().m_toStart.push_back(this);
    RunGuarded(*this, "OnEnable", [this] { OnEnable(); });
}

void Component::RunStartHook() {
    if (!m_isActiveAndEnabled || m_isStarted || IsMarkedForDestruction()) return;
    m_isStarted = true;
    RunGuarded(*this, "OnStart", [this] { OnStart(); });
    // OnStart() may have disabled the component, marked it for destruction, or toggled it so that
    // it is already listed; AddToCallLists() checks for all three.
    AddToCallLists();
}

void Component::AddToCallLists() {
    if (!m_isActiveAndEnabled || m_isInCallLists || IsMarkedForDestruction()) return;
    m_isInCallLists = true;
    Engine& engine = Engine::Get();
    const FrameHooks& calls = Class().Hooks();
    if (calls.Step) engine.m_stepList.Add(*this, calls.FrameOrder);
    if (calls.Frame) engine.m_frameList.Add(*this, calls.FrameOrder);
    if (calls.Late) engine.m_lateList.Add(*this, calls.LateOrder);
}

void Component::RemoveFromCallLists() {
    if (!m_isInCallLists) return;
    m_isInCallLists = false;
    Engine& engine = Engine::Get();
    const FrameHooks& calls = Class().Hooks();
    // These must be the orders used in AddToCallLists(), because CallList::Remove() searches by
    // them.
    if (calls.Step) engine.m_stepList.Remove(*this, calls.FrameOrder);
    if (calls.Frame) engine.m_frameList.Remove(*this, calls.FrameOrder);
    if (calls.Late) engine.m_lateList.Remove(*this, calls.LateOrder);
}

void Component::MarkForDestruction() {
    m_isMarkedForDestruction = true;
    RemoveFromCallLists();
    StopRoutines();
}

void Component::RunDestroyHooks() {
    // Set first, so that a Refresh() from within the hooks cannot activate the component again.
    m_isBeingDestroyed = true;
    if (m_isActiveAndEnabled) {
        m_isActiveAndEnabled = false;
        RunGuarded(*this, "OnDisable", [this] { OnDisable(); });
    }
    if (!m_isCreated) return;
    // Cleared so that a second call does not run OnDestroy() again.
    m_isCreated = false;
    RunGuarded(*this, "OnDestroy", [this] { OnDestroy(); });
}

} // namespace platform
