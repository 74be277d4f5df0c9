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
    if (m_isCreated || IsLeaving()) return;
    m_isCreated = true;
    RunGuarded(*this, "OnCreate", [this] { OnCreate(); });
}

void Component::Refresh() {
    const bool isOn = m_isCreated && !m_isEnding && m_isEnabled && m_owner->IsActiveInHierarchy();
    if (isOn == m_isOn) return;
    m_isOn = isOn;
    if (!isOn) {
        LeaveCalls();
        RunGuarded(*this, "OnDisable", [this] { OnDisable(); });
        return;
    }
    if (m_isStarted)
        JoinCalls();
    else
        Engine::Get().m_toStart.push_back(this);
    RunGuarded(*this, "OnEnable", [this] { OnEnable(); });
}

void Component::RunStartHook() {
    if (!m_isOn || m_isStarted || IsLeaving()) return;
    m_isStarted = true;
    RunGuarded(*this, "OnStart", [this] { OnStart(); });
    JoinCalls();
}

void Component::JoinCalls() {
    if (!m_isOn || m_isInCalls || IsLeaving()) return;
    m_isInCalls = true;
    Engine& engine = Engine::Get();
    const ClassCalls& calls = Class().Calls();
    if (calls.Step) engine.m_steps.Add(*this, calls.FrameOrder);
    if (calls.Frame) engine.m_frames.Add(*this, calls.FrameOrder);
    if (calls.Late) engine.m_lates.Add(*this, calls.LateOrder);
}

void Component::LeaveCalls() {
    if (!m_isInCalls) return;
    m_isInCalls = false;
    Engine& engine = Engine::Get();
    const ClassCalls& calls = Class().Calls();
    if (calls.Step) engine.m_steps.Remove(*this, calls.FrameOrder);
    if (calls.Frame) engine.m_frames.Remove(*this, calls.FrameOrder);
    if (calls.Late) engine.m_lates.Remove(*this, calls.LateOrder);
}

void Component::MarkLeaving() {
    m_isLeaving = true;
    LeaveCalls();
    StopRoutines();
}

void Component::RunLastHooks() {
    m_isEnding = true;
    if (m_isOn) {
        m_isOn = false;
        RunGuarded(*this, "OnDisable", [this] { OnDisable(); });
    }
    if (!m_isCreated) return;
    m_isCreated = false;
    RunGuarded(*this, "OnDestroy", [this] { OnDestroy(); });
}

} // namespace platform
