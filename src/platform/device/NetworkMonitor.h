#pragma once

#include "platform/device/Device.h"

namespace platform {

// Follows the system's network connection on a thread of its own, so that asking costs nothing.
class NetworkMonitor {
public:
    // The first call starts the thread. Until the system has answered, the network counts as local.
    static Device::Network Current();
};

} // namespace platform
