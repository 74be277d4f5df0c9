#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>

namespace Zephrun {

// Will tell the advertisers' tracking what their players do.
class TrackingEvent {
public:
    using Data = std::initializer_list<std::pair<std::string_view, std::string>>;

    static void Initialise() {}
    static void Send(std::string_view /*eventName*/, Data /*eventData*/) {}
};

} // namespace Zephrun
