#pragma once

namespace Zephrun {

// Will queue the analytics' events and send them.
class Analytics {
public:
    static void Initialise() {}
    static void ApplicationPause(bool /*paused*/) {}
    static void Shutdown() {}
};

} // namespace Zephrun
