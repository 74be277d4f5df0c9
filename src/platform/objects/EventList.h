#pragma once

#include "platform/objects/Component.h"

#include <array>
#include <memory>
#include <vector>

namespace platform {

// An event. Raising it runs the authored calls first, then the listeners added by code. The list may change
// during a raise: a new listener is first called by the next raise, and the raise stops if the list is
// cleared, moved from or assigned to. In data: onClick="page.ClosePage(); page.Confirm(true)".
class EventList {
public:
    EventList() = default;
    // Creates an event with these argument types. Authored calls that expect other arguments are rejected.
    template <class... A>
    static EventList Of() {
        return EventList(signatureOf<false, void, const A&...>);
    }
    // Copies only the authored calls; listeners stay with the original.
    EventList(const EventList& other) : m_authored(other.m_authored) {}
    EventList(EventList&& other) noexcept { *this = std::move(other); }
    EventList& operator=(const EventList& other) {
        m_authored = other.m_authored;
        ++m_version;
        return *this;
    }
    EventList& operator=(EventList&& other) noexcept;

    template <class... A>
    void Raise(const A&... arguments) {
        const std::array<Argument, sizeof...(A)> list{Argument::Of(arguments)...};
        RaiseArguments(list);
    }
    void RaiseArguments(std::span<const Argument> arguments);

    // A listener is identified by its target and method. It is removed automatically when the target entity
    // is destroyed. A target that is not an entity must outlive the list.
    template <class T, class Base, class... A>
    void Add(T* target, void (Base::*operation)(A...)) {
        m_listeners.push_back(Listener::Of(target, operation));
    }
    template <class T, class Base, class... A>
    void Remove(T* target, void (Base::*operation)(A...)) {
        const Listener sought = Listener::Of(target, operation);
        for (Listener& listener : m_listeners) {
            if (listener == sought) return listener.MarkRemoved();
        }
    }
    void RemoveAll();
    bool IsEmpty() const;

    // --- For the reader of authored data ---

    struct AuthoredCall {
        Ref<Entity> Target;
        const Member* Operation = nullptr;
        // If null, an operation with parameters receives the event's arguments. Shared, so that a raise can
        // keep the values alive without copying them.
        std::shared_ptr<const std::vector<Value>> Constants;
    };
    void AddAuthoredCall(AuthoredCall call); // throws DataError
    void RemapReferences(const CopyMap& copies);

private:
    struct Listener {
        Ref<Entity> Target; // set if the target is an entity
        bool HasEntity = false;
        void* Object = nullptr; // the target, cast to the method's class
        std::array<std::byte, 2 * sizeof(void*)> Operation{};
        const Signature* CallSignature = nullptr; // null once removed

        template <class T, class Base, class... A>
        static Listener Of(T* target, void (Base::*operation)(A...)) {
            Listener listener{.Object = static_cast<Base*>(target),
                              .CallSignature = &signatureOf<false, void, A...>};
            if constexpr (std::is_base_of_v<Entity, T>) {
                listener.Target = target;
                listener.HasEntity = true;
            }
            static_assert(sizeof(operation) == sizeof(listener.Operation));
            std::memcpy(&listener.Operation, &operation, sizeof(operation));
            return listener;
        }
        void MarkRemoved() { CallSignature = nullptr; }
        bool IsRemoved() const { return !CallSignature || (HasEntity && !Target); }
        bool operator==(const Listener& other) const {
            return CallSignature && Object == other.Object && Operation == other.Operation;
        }
    };

    explicit EventList(const Signature& signature) : m_signature(&signature) {}

    const Signature* m_signature = nullptr; // the event's argument types, if known
    std::vector<AuthoredCall> m_authored;
    std::vector<Listener> m_listeners;
    int m_raiseDepth = 0; // nested raises in progress
    int m_version = 0;    // incremented when the whole list is replaced
};

} // namespace platform
