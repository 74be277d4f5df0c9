#pragma once

#include "platform/log/Console.h"
#include "platform/objects/Object.h"

namespace platform {

// Runs one hook or call of a component. What escapes is logged and told to the uncaught-error notice; the
// caller goes on with the next component.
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
