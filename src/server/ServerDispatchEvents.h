#pragma once

#include <cstdint>

namespace Zephrun {

// Exchanges the live events and the player's results in them with the game server.
// PENDING: ServerDispatchEvents. Placeholder: there are no live events, and the rank never changes. It must
// raise "EventPlayerRankChanged" after a login or a keep-alive response has changed the rank.
class ServerDispatchEvents {
public:
    // The player's league rank from 0 to 20.
    static int32_t PlayerRank() { return 0; }
};

} // namespace Zephrun
