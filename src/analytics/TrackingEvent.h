#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>

namespace Zephrun {

// Reports player activity to the advertisers' attribution service. This edition uses no service, and only
// logs the events in "tracking_log.txt".
class TrackingEvent {
public:
    using Data = std::initializer_list<std::pair<std::string_view, std::string>>;

    // The game calls this once legal access is granted.
    static void Initialise();
    static bool Inited();
    // Also works before Initialise().
    static void Send(std::string_view eventName, Data eventData);
};

} // namespace Zephrun
