#pragma once

namespace Zephrun {

// Will keep the session with the game server.
class ServerDispatch {
public:
    // Will speak to the server at once, whenever the next keep-alive is due.
    static void ForceKeepAlive() {}
    // Will settle the next conflict of profiles for this device without asking the player.
    static void DebugAutoSelectDeviceInConflict() {}
};

} // namespace Zephrun
