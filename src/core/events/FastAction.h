#pragma once

#include "core/Platform.h"
#include "platform/objects/Guarded.h"

#include <algorithm>
#include <vector>

namespace Zephrun {

// A method of a component or another entity. A call does nothing once the entity is destroyed.
template <class Result, class... A>
class BoundMethod {
public:
    template <class T, class Base>
    BoundMethod(T* target, Result (Base::*operation)(A...))
        : m_target(target), m_operation(static_cast<Result (Entity::*)(A...)>(operation)) {}

    Result operator()(A... arguments) const {
        Entity* const target = m_target.Get();
        return target ? (target->*m_operation)(arguments...) : Result();
    }
    friend bool operator==(const BoundMethod&, const BoundMethod&) = default;

private:
    Ref<Entity> m_target;
    Result (Entity::*m_operation)(A...);
};

// What every FastAction offers, whatever arguments its listeners take.
class IFastAction {
public:
    virtual ~IFastAction() = default;
    virtual int GetInvocationListCount() const = 0;
};

// A list of listeners, called in the order in which they were added. A listener is removed by passing the
// same object and method again:
//
//     m_logErrorHandler += {this, &CrashReport::OnError};
//     m_logErrorHandler -= {this, &CrashReport::OnError};
template <class... A>
class FastAction final : public IFastAction {
public:
    using Listener = BoundMethod<void, A...>;

    void operator+=(const Listener& listener) { m_invocationList.push_back(listener); }
    // Adds the listener unless it is already in the list.
    void AddUnique(const Listener& listener) {
        if (std::ranges::find(m_invocationList, listener) == m_invocationList.end()) *this += listener;
    }
    // Removes only the first match.
    void operator-=(const Listener& listener) {
        const auto found = std::ranges::find(m_invocationList, listener);
        if (found == m_invocationList.end()) return;
        m_invocationList.erase(found);
        if (m_invocationList.empty()) ++m_timesEmptied;
    }
    int GetInvocationListCount() const override { return static_cast<int>(m_invocationList.size()); }
    // The list itself, not a copy.
    std::vector<Listener>& GetInvocationList() { return m_invocationList; }

    // Listeners may modify the list during the call. An added listener is still called, unless the list was
    // empty in between. If a listener removes itself, the next one is skipped this time. An exception stops
    // the loop and propagates to the caller.
    void Invoke(std::type_identity_t<A>... arguments) const {
        const int timesEmptied = m_timesEmptied;
        for (std::size_t i = 0; i < m_invocationList.size() && timesEmptied == m_timesEmptied; ++i) {
            const Listener listener = m_invocationList[i];
            listener(arguments...);
        }
    }

    // Calls every listener that is in the list now. Their exceptions are logged.
    void InvokeGuarded(std::string_view where, std::type_identity_t<A>... arguments) const {
        for (const Listener& listener : std::vector(m_invocationList))
            RunGuarded(where, [&] { listener(arguments...); });
    }

private:
    std::vector<Listener> m_invocationList;
    int m_timesEmptied = 0;
};

} // namespace Zephrun
