/*
 * Builds leaderboard rows from a list of made-up rivals, and finds a rival's picture by player id,
 * with null for an unknown one.
 */
#include "server/friends/FakeFriendsInfo.h"

#include "platform/drawing/pictures/Picture.h"
#include "store/events/EventLeaderboard.h"

namespace Zephrun {

DESCRIBE(FakeFriendsInfo, MonoSingleton<FakeFriendsInfo>, m_fakeFriendsList)
DESCRIBE_RECORD(FakeFriendsInfo::FakeFriend, m_playerId, m_name, m_score, m_image)

const std::vector<EventLeaderboardScore>& FakeFriendsInfo::GetFakeFriendsScores() {
    // Filled rows are kept, so a later change to m_fakeFriendsList does not show in them.
    if (m_fakeFriendsScores.empty()) {
        for (const FakeFriend& rival : m_fakeFriendsList) m_fakeFriendsScores.emplace_back(rival);
    }
    return m_fakeFriendsScores;
}

std::shared_ptr<Picture> FakeFriendsInfo::GetFakeFriendsPicture(int64_t playerId) const {
    const auto found = std::ranges::find(m_fakeFriendsList, playerId, &FakeFriend::m_playerId);
    return found == m_fakeFriendsList.end() ? nullptr : found->m_image;
}

} // namespace Zephrun
