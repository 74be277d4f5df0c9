#pragma once

#include "platform/reflection/Describe.h"
#include "shell/EventNames.h"

#include <algorithm>

// Checks event handlers at compile time. Handlers are bound at run time, where a wrong argument type would
// abort the dispatch for all later subscribers. A method "Event_X" with as many parameters as event X must
// have the same parameter types. A method with a different parameter count is never called.

namespace Zephrun {

template <class... A>
consteval bool HandlesItsEvent(std::string_view operation) {
    constexpr std::string_view prefix = "Event_";
    if (!operation.starts_with(prefix)) return true;
    operation.remove_prefix(prefix.size());
    for (const BusEventInfo& event : EventNames::All) {
        if (event.Name == operation && event.Arguments.size() == sizeof...(A))
            // Compare names, because the tags' addresses cannot be compared at compile time.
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
