#pragma once

#include "platform/reflection/Describe.h"
#include "shell/EventNames.h"

#include <algorithm>

// Checks event handlers at compile time: a method "Event_X" must have the parameters of event X. Handlers are
// bound at run time, where one with another parameter count would never be called, and a wrong parameter type
// would abort the dispatch for all later subscribers.

namespace Zephrun {

template <class... A>
consteval bool HandlesItsEvent(std::string_view operation) {
    constexpr std::string_view prefix = "Event_";
    if (!operation.starts_with(prefix)) return true;
    operation.remove_prefix(prefix.size());
    const auto event = std::ranges::find(EventNames::All, operation, &BusEventInfo::Name);
    // Compare names, because the tags' addresses cannot be compared at compile time.
    return event != EventNames::All.end() &&
           std::ranges::equal(event->Arguments, argumentTags<A...>, {}, &platform::TypeTag::Name,
                              &platform::TypeTag::Name);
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
