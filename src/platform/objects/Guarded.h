#pragma once

#include "platform/log/Console.h"
#include "platform/objects/Object.h"

namespace platform {

// Runs the call and reports any exception with Console::ReportUncaught().
template <class Call>
void RunGuarded(std::string_view where, Call&& call) {
    try {
        call();
    } catch (...) {
        Console::ReportUncaught(where, std::current_exception());
    }
}

// The same for a component's hook, so that the caller can continue with the next component.
template <class Call>
void RunGuarded(const Component& component, std::string_view hook, Call&& call) {
    try {
        call();
    } catch (...) {
        std::string where(component.Class().Name());
        where.append(".").append(hook).append(" on \"").append(component.Owner().Name()).append("\"");
        Console::ReportUncaught(where, std::current_exception());
    }
}

} // namespace platform
