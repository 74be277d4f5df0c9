#pragma once

namespace Zephrun {

// The page that shows the leaderboards.
// PENDING: LeaderboardsMenu. Placeholder: there is no instance.
class LeaderboardsMenu {
public:
    static LeaderboardsMenu* Instance() { return nullptr; }
};

} // namespace Zephrun
