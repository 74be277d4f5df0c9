#pragma once

#include "core/time/PQTime.h"
#include "platform/device/Device.h"
#include "platform/objects/Time.h"

#include <functional>
#include <string_view>

namespace Zephrun {

// Maintains the session with the game server.
// PENDING: ServerDispatch. Placeholder: it never contacts the server.
class ServerDispatch {
public:
    enum class ConnectionState : int32_t {
        Connected = 0,
        NoInternet = 1,
        Connecting = 2,
        ServerBusy = 3,
        WrongVersion = 4
    };

    // Without a session, the server counts as connected.
    static ConnectionState GetConnectionState() {
        const bool isOffline = platform::Device::Reachability() == platform::Device::Network::None;
        return isOffline ? ConnectionState::NoInternet : ConnectionState::Connected;
    }
    static bool IsServerOnline() { return false; }
    static bool IsServerContactable() { return false; }
    // Whether friends can be added by their code.
    static bool IsAddFriendAvailable() { return false; }
    // The platform's name in the server's records.
    static std::string_view GetPlatform() { return "android"; }
    // Sends the next keep-alive at once, without waiting for its timer.
    static void ForceKeepAlive() {}
    // Returns whether the game is connected. If not, it shows a dialog whose button calls `confirmation`.
    // PENDING: ServerDispatch. The game counts as connected, and the device's clock as the server's.
    static bool EnsureConnectionNotifyUser(const std::function<void()>& /*confirmation*/ = {}) {
        if (!PQTime::IsTrustedTime())
            PQTime::UpdateTimeFromTrustedSource(platform::Time::UtcNow().ToUnixMilliseconds(), true);
        return true;
    }
    // Resolves the next profile conflict in favour of this device, without asking the player.
    static void DebugAutoSelectDeviceInConflict() {}
};

} // namespace Zephrun
