#pragma once

namespace Zephrun {

// Fetches the friends' leaderboard from the server.
// PENDING: LeaderboardController. Placeholder: it fetches nothing.
class LeaderboardController {
public:
    static void RequestFetchFriendsLeaderboard(float /*waitTime*/) {}
};

} // namespace Zephrun
