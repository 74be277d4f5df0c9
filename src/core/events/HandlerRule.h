#pragma once

#include "platform/reflection/Describe.h"
#include "shell/EventNames.h"

#include <algorithm>

// Who raises an event and who handles it meet while the game runs, where a wrong type would end the walk for
// everybody behind. So both are held to the events' list while they are compiled: an operation "Event_X" that
// takes as many arguments as event X takes the same ones. One with another count is never called.

namespace Zephrun {

template <class... A>
consteval bool HandlesItsEvent(std::string_view operation) {
    constexpr std::string_view prefix = "Event_";
    if (!operation.starts_with(prefix)) return true;
    operation.remove_prefix(prefix.size());
    for (const BusEventInfo& event : EventNames::All) {
        if (event.Name == operation && event.Arguments.size() == sizeof...(A))
            // The compiler does not tell the tags' addresses apart yet, but their names.
            return std::ranges::equal(event.Arguments, argumentTags<A...>, {}, &platform::TypeTag::Name,
                                      &platform::TypeTag::Name);
    }
    return true;
}

} // namespace Zephrun

namespace platform {

template <class C, class R, class... A>
struct NamingRule<R (C::*)(A...)> {
    static consteval bool Holds(std::string_view name) { return Zephrun::HandlesItsEvent<A...>(name); }
};
template <class C, class R, class... A>
struct NamingRule<R (C::*)(A...) const> : NamingRule<R (C::*)(A...)> {};

} // namespace platform
