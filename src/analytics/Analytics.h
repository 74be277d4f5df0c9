#pragma once

namespace Zephrun {

// Queues analytics events and sends them.
// PENDING: Analytics. Placeholder: it queues and sends nothing.
class Analytics {
public:
    static void Initialise() {}
    static void ApplicationPause(bool /*paused*/) {}
    static void Shutdown() {}
};

} // namespace Zephrun
