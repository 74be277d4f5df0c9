#pragma once

#include "core/Platform.h"

#include <limits>
#include <optional>

namespace Zephrun {

// The part of a state machine that does not depend on its enumeration.
class StateMachineBase {
public:
    StateMachineBase(const StateMachineBase&) = delete;

    float getTimeInState() const { return m_timeInState; }
    bool HasPendingState() const { return m_pendingState != m_state; }

    // Performs the pending transition. While game time is paused, only a forced transition is performed.
    void UpdateStateChanges(bool forceStateChange = false);
    // Both do nothing while game time is paused.
    void Update();
    void LateUpdate();

    // A handle to an additional per-state method of the owner, called name + "_" + state. Register it once
    // and keep the handle. Unlike a handler, one that is missing from DESCRIBE is not reported.
    class ExtendedMethod {
        friend class StateMachineBase;
        std::size_t m_index = std::numeric_limits<std::size_t>::max();
    };
    ExtendedMethod RegisterExtendedMethod(std::string_view name);

    // Calls the current state's version of the method, with at most one argument. If a result type is given,
    // returns nullopt when the state has no such method: CallExtendedMethod<float>(m_getSpeed).value_or(1).
    template <class R = void, class... A>
    auto CallExtendedMethod(ExtendedMethod method, const A&... parameter) const {
        static_assert(sizeof...(A) <= 1);
        const std::array<Argument, sizeof...(A)> arguments{Argument::Of(parameter)...};
        if constexpr (std::is_void_v<R>) {
            CallVariant(method, arguments, nullptr, nullptr);
        } else {
            Value result;
            const bool validResult = CallVariant(method, arguments, &valueType<R>, &result);
            return validResult ? std::optional<R>(*result.As<R>()) : std::nullopt;
        }
    }

protected:
    // `handlers` are the names of those that the owner has.
    StateMachineBase(void* stateclass, const ClassInfo& ownerClass, const Enumeration& states,
                     std::span<const std::string_view> handlers);

    int32_t m_state = 0;
    int32_t m_previousState = 0;
    int32_t m_pendingState = 0;
    bool m_retriggerIfSame = false;

private:
    struct StateInfo {
        int32_t State;
        std::string_view Name;
        const Member* m_enterHandler;
        const Member* m_updateHandler;
        const Member* m_lateUpdateHandler;
        const Member* m_exitHandler;
        std::vector<const Member*> m_extendedMethods; // in the order in which they were registered
    };

    const Member* FindOperation(std::string_view name, std::string_view state, std::size_t arguments) const;
    const StateInfo* Find(int32_t state) const;
    void Call(const Member* handler) const;
    bool CallVariant(ExtendedMethod method, std::span<const Argument> arguments, const ValueType* resultType,
                     Value* result) const;

    void* m_stateclass;
    const ClassInfo& m_ownerClass;
    std::vector<StateInfo> m_stateHandlers;
    std::vector<std::string> m_extendedNames;
    const StateInfo* m_current; // null if m_state is not a member of the enumeration
    float m_timeInState = 0;
    bool m_stateStarted = false;
};

// Finds the handlers that an owner has. DESCRIBE_STATES defines it for each enumeration of states.
template <class T>
struct StateHandlers;

// Calls the owner's methods that are named after the members of T: "Enter_Running", "Update_Running",
// "LateUpdate_Running", "Exit_Running". Each is optional and is looked up once in the owner's class
// table. The owner keeps the state machine and creates it in OnCreate, because the subclass is not yet
// known in a constructor.
template <class T>
class StateMachine : public StateMachineBase {
    static_assert(std::is_enum_v<T>, "T must be an enumerated type");

public:
    template <class Owner>
    explicit StateMachine(Owner& stateclass)
        : StateMachineBase(&stateclass, ClassOf(stateclass), EnumerationOf<T>(),
                           StateHandlers<T>::template Of<Owner>()) {}

    T getState() const { return static_cast<T>(m_state); }
    T getPreviousState() const { return static_cast<T>(m_previousState); }
    T GetPendingState() const { return static_cast<T>(m_pendingState); }

    // Requests a transition, which the next UpdateStateChanges() performs. A later request replaces this one.
    void SetState(T newState, bool retriggerIfSame = false) {
        m_pendingState = static_cast<int32_t>(newState);
        m_retriggerIfSame = retriggerIfSame;
    }

private:
    template <class Owner>
    static const ClassInfo& ClassOf(const Owner& owner) {
        if constexpr (requires { owner.Class(); })
            return owner.Class();
        else
            return Owner::s_record;
    }
};

} // namespace Zephrun

// Describes the enumeration of a state machine, in place of DESCRIBE_ENUM. The machine can then report a
// handler that is missing from its owner's DESCRIBE, and would never be called.
#define DESCRIBE_STATES(Type, ...)                                                                           \
    DESCRIBE_ENUM(Type, __VA_ARGS__)                                                                         \
    template <>                                                                                              \
    struct Zephrun::StateHandlers<::Type> {                                                                  \
        enum { DESCRIBE_EACH(NAME_STATE_HANDLERS, __VA_ARGS__) };                                            \
        template <class Owner>                                                                               \
        static std::vector<std::string_view> Of() {                                                          \
            struct Both : Owner, StateHandlers {};                                                           \
            std::vector<std::string_view> handlers;                                                          \
            DESCRIBE_EACH(FIND_STATE_HANDLERS, __VA_ARGS__)                                                  \
            return handlers;                                                                                 \
        }                                                                                                    \
    };

#define NAME_STATE_HANDLERS(state) Enter_##state, Update_##state, LateUpdate_##state, Exit_##state,

#define FIND_STATE_HANDLERS(state)                                                                           \
    FIND_STATE_HANDLER(Enter_##state)                                                                        \
    FIND_STATE_HANDLER(Update_##state)                                                                       \
    FIND_STATE_HANDLER(LateUpdate_##state)                                                                   \
    FIND_STATE_HANDLER(Exit_##state)

// If the owner has the name too, it is ambiguous in `Both`, even if the owner's is private.
#define FIND_STATE_HANDLER(name)                                                                             \
    if constexpr (!requires { Both::name; }) handlers.push_back(#name);
