#pragma once

#include "platform/objects/Component.h"

#include <array>
#include <memory>
#include <vector>

namespace platform {

// What happens when something happens: first the calls that were authored with it, then the listeners of the
// code. A raise survives any change to its list: who is added meanwhile hears the next one, and it ends when
// the list is emptied, taken over or replaced. In data: onClick="page.ClosePage(); page.Confirm(true)".
class EventList {
public:
    EventList() = default;
    // One that is raised with these values: data that wires a call which takes others is refused.
    template <class... A>
    static EventList Of() {
        return EventList(signatureOf<false, void, const A&...>);
    }
    // A copy has the authored calls; listeners belong to the object that they were added to.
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

    // A listener goes by its target and operation, and by itself once its target is gone. A target that is no
    // entity must outlive the list.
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
        // None, and an operation with parameters takes the event's own values. Shared, so that a raise holds
        // them without a copy.
        std::shared_ptr<const std::vector<Value>> Constants;
    };
    void AddAuthoredCall(AuthoredCall call); // raises DataError
    void RemapReferences(const CopyMap& copies);

private:
    struct Listener {
        Ref<Entity> Target; // of an entity
        bool HasEntity = false;
        void* Object = nullptr; // the target as the class whose operation it is
        std::array<std::byte, 2 * sizeof(void*)> Operation{};
        const Signature* CallSignature = nullptr; // none: forgotten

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

    const Signature* m_signature = nullptr; // of its raises, where that is known
    std::vector<AuthoredCall> m_authored;
    std::vector<Listener> m_listeners;
    int m_raiseDepth = 0; // under way
    int m_version = 0;    // rises when the whole list is changed
};

} // namespace platform
