#pragma once

#include "core/Platform.h"

namespace Zephrun {

// The event bus, which lets subsystems communicate without depending on each other. A subscriber handles
// event X in a method "Event_X" that is listed in its DESCRIBE:
//
//     PQEventDispatch::RegisterInterest(EventNames::EndRunning, this);
//     PQEventDispatch::GenerateEvent(EventNames::EndRunning, writer, "Completed");
//
// Subscribing and unsubscribing take effect the next time the event is raised, so handlers may do both.
// Destroyed subscribers are skipped. A subscriber that is not a component needs Entity as its first base
// class, and its own class table.
class PQEventDispatch {
public:
    enum class Priority : int32_t { Highest = 0, High = 1, Normal = 2, Low = 3, Lowest = 4 };

    // Subscribing twice has no effect and does not change the priority. Subscribers with equal priority are
    // called in the order in which they subscribed.
    static void RegisterInterest(const BusEventInfo& event, Entity* interestedObject,
                                 Priority priority = Priority::Normal);
    static void UnregisterInterest(const BusEventInfo& event, const Entity* uninterestedObject);
    static void UnregisterAllInterests(const Entity* uninterestedObject);

    // An exception from a handler stops the dispatch and propagates to the caller.
    template <class... A>
    static void GenerateEvent(const BusEvent<A...>& event, std::type_identity_t<A>... arguments) {
        const std::array<Argument, sizeof...(A)> list{
            Argument{&typeTag<std::remove_cvref_t<A>>, std::addressof(arguments)}...};
        SendEvent(event.Index, list.data());
    }

private:
    static void SendEvent(int event, const Argument* arguments);
};

} // namespace Zephrun
