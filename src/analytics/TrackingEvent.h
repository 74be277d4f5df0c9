#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>

namespace Zephrun {

// Reports player activity to the advertisers' attribution service.
// PENDING: TrackingEvent. Placeholder: it drops every event.
class TrackingEvent {
public:
    using Data = std::initializer_list<std::pair<std::string_view, std::string>>;

    static void Initialise() {}
    static bool IsInitialised() { return true; }
    static void Send(std::string_view /*eventName*/, Data /*eventData*/) {}
};

} // namespace Zephrun
