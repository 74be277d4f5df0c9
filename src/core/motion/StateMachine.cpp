/*
 * Resolves the owner's per-state methods by name once, then dispatches to them through stored
 * pointers. The constructor builds one table row per enumeration member, and m_current points to
 * the row of m_state. A request only changes m_pendingState; UpdateStateChanges carries it out,
 * and Update and LateUpdate then run the handlers of the row reached. Extended methods add a
 * column to each row, and the handle holds that column's index.
 */
#include "core/motion/StateMachine.h"

#include "core/log/PQOutput.h"
#include "platform/Errors.h"
#include "platform/objects/Time.h"
#include "shell/time/TimeScaler.h"

#include <algorithm>

namespace Zephrun {

StateMachineBase::StateMachineBase(void* stateclass, const ClassInfo& ownerClass, const Enumeration& states,
                                   std::span<const std::string_view> handlers)
    : m_stateclass(stateclass), m_ownerClass(ownerClass) {
    // The owner has these methods, but they can be called only if its class table lists them. A
    // gap is logged and construction goes on.
    for (const std::string_view handler : handlers) {
        if (!ownerClass.FindOperation(handler, 0))
            PQOutput::LogError(Format("{0}.{1} is never called. Add it to the class's DESCRIBE.",
                                      ownerClass.Name(), handler));
    }
    for (const Enumeration::Member& state : states.Members()) {
        m_stateHandlers.push_back(
            {static_cast<int32_t>(state.Value), state.Name, FindOperation("Enter", state.Name, 0),
             FindOperation("Update", state.Name, 0), FindOperation("LateUpdate", state.Name, 0),
             FindOperation("Exit", state.Name, 0)});
    }
    // Taken only now that the vector is full, since push_back could move the rows and leave the
    // pointer dangling.
    m_current = Find(m_state);
}

const Member* StateMachineBase::FindOperation(std::string_view name, std::string_view state,
                                              std::size_t arguments) const {
    return m_ownerClass.FindOperation(std::string(name).append("_").append(state), arguments);
}

const StateMachineBase::StateInfo* StateMachineBase::Find(int32_t state) const {
    const auto found = std::ranges::find(m_stateHandlers, state, &StateInfo::State);
    return found == m_stateHandlers.end() ? nullptr : &*found;
}

void StateMachineBase::Call(const Member* handler) const {
    if (handler) handler->Operation->Call(m_stateclass, handler->Pointer, nullptr, nullptr);
}

void StateMachineBase::UpdateStateChanges(bool forceStateChange) {
    // A request made during a pause stays in m_pendingState until time runs again.
    if (TimeScaler::Game() == 0 && !forceStateChange) return;
    if (!HasPendingState() && !m_retriggerIfSame && m_stateStarted) return;
    if (m_current) Call(m_current->m_exitHandler); // may still change the pending state
    m_previousState = m_state;
    m_state = m_pendingState;
    m_current = Find(m_state);
    m_timeInState = 0;
    // Cleared before the enter handler runs, so that a retrigger requested there is kept for the
    // next call.
    m_retriggerIfSame = false;
    if (!m_current || !m_current->m_enterHandler) return;
    Call(m_current->m_enterHandler);
    m_stateStarted = true;
}

void StateMachineBase::Update() {
    if (TimeScaler::Game() == 0) return;
    m_timeInState += Time::Delta();
    if (m_current) Call(m_current->m_updateHandler);
}

void StateMachineBase::LateUpdate() {
    if (TimeScaler::Game() != 0 && m_current) Call(m_current->m_lateUpdateHandler);
}

StateMachineBase::ExtendedMethod StateMachineBase::RegisterExtendedMethod(std::string_view name) {
    if (std::ranges::find(m_extendedNames, name) != m_extendedNames.end()) {
        throw DuplicateKeyError("\"" + std::string(name) + "\" is already registered");
    }
    ExtendedMethod method;
    method.m_index = m_extendedNames.size();
    m_extendedNames.emplace_back(name);
    for (StateInfo& state : m_stateHandlers) {
        const Member* variant = FindOperation(name, state.Name, 0);
        // A version without parameters wins over one with a single parameter. A state with neither
        // gets a null entry, which keeps the indices aligned.
        state.m_extendedMethods.push_back(variant ? variant : FindOperation(name, state.Name, 1));
    }
    return method;
}

bool StateMachineBase::CallVariant(ExtendedMethod method, std::span<const Argument> arguments,
                                   const ValueType* resultType, Value* result) const {
    // A handle that was never registered holds the largest size_t and stops here.
    if (method.m_index >= m_extendedNames.size()) {
        throw KeyNotFoundError("The extended method is not registered with this state machine");
    }
    const Member* variant = m_current ? m_current->m_extendedMethods[method.m_index] : nullptr;
    if (!variant) return false;
    // A null resultType means that the caller ignores the result, so any type passes.
    if (!variant->Operation->Accepts(arguments) || (resultType && variant->Operation->Result != resultType)) {
        throw TypeMismatchError(std::string(m_ownerClass.Name())
                                    .append(".")
                                    .append(variant->Name)
                                    .append(" was called with the wrong argument or result type"));
    }
    variant->Operation->Call(m_stateclass, variant->Pointer, arguments.data(), result);
    return true;
}

} // namespace Zephrun
