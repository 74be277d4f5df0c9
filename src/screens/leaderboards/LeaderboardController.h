#pragma once

#include "core/systems/MonoSingleton.h"

#include <memory>

namespace platform {
class Image;
}

namespace Zephrun {

class EventLeaderboard;
class PQPropertyList;
struct GetFriendLeaderboardResponse;

// Owns the friends' leaderboard: fetches it from the server, adds the player's best score, notifies friends
// whom the player has overtaken, and saves it so that it can be shown before the first answer.
class LeaderboardController : public MonoSingleton<LeaderboardController> {
    REFLECTED
public:
    // The key under which the friends' leaderboard is saved.
    static constexpr std::string_view SaveProperty_LeaderboardsMenu_Leaderboard =
        "LeaderboardsMenu_Leaderboard";

    LeaderboardController();

    // Never null. Every answer rebuilds this leaderboard; loading a save replaces it.
    const std::shared_ptr<EventLeaderboard>& ScoreLeaderboard() const { return m_scoreLeaderboard; }

    // The same as TryToFetchFriendsLeaderboard, but does nothing without a controller.
    static void RequestFetchFriendsLeaderboard(float waitTime);
    // Fetches the leaderboard unless the last fetch is at most `minTime` seconds old, or of this frame.
    // Returns whether it does.
    bool TryToFetchFriendsLeaderboard(float minTime);
    // Renews the made-up rivals and the friend requests.
    void LocalRefresh();
    // Updates the player's row, or adds it.
    void AddLocalScore();

    // Shows the icon of a league rank, or of the player's own rank if `leagueRank` is negative.
    static void LoadRankIcon(Image& theIcon, int32_t leagueRank);

protected:
    void OnCreate() override;

private:
    void NotifyOvertakenFriends(const std::vector<int64_t>& playerIds) const;

    void Event_StartRunning();
    void Event_FriendLeaderboardResponse(const GetFriendLeaderboardResponse* response);
    void Event_OnUpdatedFriendsLists();
    void Event_OnPropertyStoreSave(PQPropertyList& propertyList);
    void Event_OnPropertyStoreLoad(PQPropertyList& propertyList);

    std::shared_ptr<EventLeaderboard> m_scoreLeaderboard;
    std::optional<TimeSpan> m_lastFetch; // in Time::Uptime()
    std::uint64_t m_lastFetchFrame = 0;
};

} // namespace Zephrun
