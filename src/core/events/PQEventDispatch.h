#pragma once

#include "core/Platform.h"

namespace Zephrun {

// The bus through which the subsystems reach each other without knowing each other. A subscriber handles
// event X with its described operation "Event_X":
//
//     PQEventDispatch::RegisterInterest(EventNames::EndRunning, this);
//     PQEventDispatch::GenerateEvent(EventNames::EndRunning, writer, "Completed");
//
// Subscribing and unsubscribing take effect when the event is raised next, so that handlers may do both. Who
// is gone is not called any more. A subscriber that is no component needs Entity as its first base, and a
// class table of its own.
class PQEventDispatch {
public:
    enum class Priority : int32_t { Highest = 0, High = 1, Normal = 2, Low = 3, Lowest = 4 };

    // Once is enough: a second call changes nothing, the priority neither. Equal priorities are called in the
    // order of their subscriptions.
    static void RegisterInterest(const BusEventInfo& event, Entity* interestedObject,
                                 Priority priority = Priority::Normal);
    static void UnregisterInterest(const BusEventInfo& event, const Entity* uninterestedObject);
    static void UnregisterAllInterests(const Entity* uninterestedObject);

    // An error that leaves a handler ends the walk and reaches the caller.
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
