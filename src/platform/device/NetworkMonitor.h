#pragma once

#include "platform/device/Device.h"

namespace platform {

// Follows the system's network connection on a thread of its own, so that asking costs nothing.
class NetworkMonitor {
public:
    // Starts the thread, which lasts as long as the process. Further calls change nothing.
    static void Start(const std::string& server);
    // Until the system has answered, the network counts as local.
    static Device::Network Current();
};

} // namespace platform
