#pragma once

#include "platform/log/Console.h"
#include "platform/objects/Object.h"

namespace platform {

// What escapes the call is logged and told to the uncaught-error notice.
template <class Call>
void RunGuarded(std::string_view where, Call&& call) {
    try {
        call();
    } catch (...) {
        Console::ReportUncaught(where, std::current_exception());
    }
}

// The same for one hook or call of a component; the caller goes on with the next one.
template <class Call>
void RunGuarded(const Component& component, std::string_view hook, Call&& call) {
    try {
        call();
    } catch (...) {
        std::string place(component.Class().Name());
        place.append(".").append(hook).append(" on \"").append(component.Owner().Name()).append("\"");
        Console::ReportUncaught(place, std::current_exception());
    }
}

} // namespace platform
