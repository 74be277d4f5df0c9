#pragma once

#include "core/Platform.h"

#include <algorithm>
#include <vector>

namespace Zephrun {

// Listeners that are called in the order in which they were added. One is an operation of a component or
// another entity, so that it can be removed by naming both again:
//
//     m_logErrorHandler += {this, &CrashReport::OnError};
//     m_logErrorHandler -= {this, &CrashReport::OnError};
template <class... A>
class FastAction {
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
    // Unless it is there.
    void AddUnique(const Listener& listener) {
        if (std::ranges::find(m_invocationList, listener) == m_invocationList.end()) *this += listener;
    }
    // The first of equal ones.
    void operator-=(const Listener& listener) {
        const auto found = std::ranges::find(m_invocationList, listener);
        if (found != m_invocationList.end()) m_invocationList.erase(found);
    }
    int GetInvocationListCount() const { return static_cast<int>(m_invocationList.size()); }

    // A listener may change the list: one that is added is still called, and when one removes itself, the
    // next one is left out this time. An error ends the walk and reaches the caller.
    void Invoke(std::type_identity_t<A>... arguments) const {
        for (std::size_t i = 0; i < m_invocationList.size(); ++i) {
            const Listener listener = m_invocationList[i];
            if (Entity* target = listener.m_target.Get()) (target->*listener.m_operation)(arguments...);
        }
    }

private:
    std::vector<Listener> m_invocationList;
};

} // namespace Zephrun
