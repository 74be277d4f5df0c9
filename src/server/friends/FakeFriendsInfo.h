#pragma once

#include "core/systems/MonoSingleton.h"

namespace platform {
class Picture;
}

namespace Zephrun {

class EventLeaderboardScore;

// Made-up rivals, so that the friends' leaderboard is never empty.
class FakeFriendsInfo : public MonoSingleton<FakeFriendsInfo> {
    REFLECTED
public:
    struct FakeFriend {
        REFLECTED_RECORD
        int64_t m_playerId = 0; // negative
        std::string m_name;
        int64_t m_score = 0;
        std::shared_ptr<Picture> m_image;
    };

    // One row for each rival. Built on the first call.
    const std::vector<EventLeaderboardScore>& GetFakeFriendsScores();
    std::shared_ptr<Picture> GetFakeFriendsPicture(int64_t playerId) const;

private:
    std::vector<FakeFriend> m_fakeFriendsList;
    std::vector<EventLeaderboardScore> m_fakeFriendsScores;
};

} // namespace Zephrun
