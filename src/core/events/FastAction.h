#pragma once

#include "core/Platform.h"
#include "platform/objects/Guarded.h"

#include <algorithm>
#include <vector>

namespace Zephrun {

// What every FastAction offers, whatever arguments its listeners take.
class IFastAction {
public:
    virtual ~IFastAction() = default;
    virtual int GetInvocationListCount() const = 0;
};

// A list of listeners, called in the order in which they were added. A listener is a method of a component or
// another entity, and is removed by passing the same object and method again:
//
//     m_logErrorHandler += {this, &CrashReport::OnError};
//     m_logErrorHandler -= {this, &CrashReport::OnError};
template <class... A>
class FastAction final : public IFastAction {
public:
    class Listener {
    public:
        template <class T, class Base>
        Listener(T* target, void (Base::*operation)(A...))
            : m_target(target), m_operation(static_cast<void (Entity::*)(A...)>(operation)) {}

        friend bool operator==(const Listener&, const Listener&) = default;

    private:
        friend class FastAction;

        Ref<Entity> m_target;
        void (Entity::*m_operation)(A...);
    };

    void operator+=(const Listener& listener) { m_invocationList.push_back(listener); }
    // Adds the listener unless it is already in the list.
    void AddUnique(const Listener& listener) {
        if (std::ranges::find(m_invocationList, listener) == m_invocationList.end()) *this += listener;
    }
    // Removes only the first match.
    void operator-=(const Listener& listener) {
        const auto found = std::ranges::find(m_invocationList, listener);
        if (found != m_invocationList.end()) m_invocationList.erase(found);
    }
    int GetInvocationListCount() const override { return static_cast<int>(m_invocationList.size()); }
    // The list itself, not a copy.
    std::vector<Listener>& GetInvocationList() { return m_invocationList; }

    // Listeners may modify the list during the call. An added listener is still called. If a listener removes
    // itself, the next one is skipped this time. An exception stops the loop and propagates to the caller.
    void Invoke(std::type_identity_t<A>... arguments) const {
        for (std::size_t i = 0; i < m_invocationList.size(); ++i) {
            const Listener listener = m_invocationList[i];
            if (Entity* target = listener.m_target.Get()) (target->*listener.m_operation)(arguments...);
        }
    }

    // Calls every listener that is in the list now. Their exceptions are logged.
    void InvokeGuarded(std::string_view where, std::type_identity_t<A>... arguments) const {
        for (const Listener& listener : std::vector(m_invocationList)) {
            Entity* const target = listener.m_target.Get();
            if (target) RunGuarded(where, [&] { (target->*listener.m_operation)(arguments...); });
        }
    }

private:
    std::vector<Listener> m_invocationList;
};

} // namespace Zephrun
