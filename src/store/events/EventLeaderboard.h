#pragma once

#include "server/friends/FakeFriendsInfo.h"
#include "server/friends/FriendRequestManager.h"
#include "server/records/EventRecords.h"
#include "store/events/TeamSnapshot.h"

namespace Zephrun {

class PQPropertyList;

// One row of a leaderboard.
class EventLeaderboardScore {
public:
    enum class LeaderboardEntryType : int32_t { Player = 0, Friend = 1, FakeFriend = 2, Request = 3 };
    using RequestStatus = FriendRequestManager::RequestStatus;

    EventLeaderboardScore() = default;
    explicit EventLeaderboardScore(const EventLeaderboardEntry& entry);
    explicit EventLeaderboardScore(const FakeFriendsInfo::FakeFriend& rival);
    explicit EventLeaderboardScore(const FriendRequestManager::PendingFriendRequest& request);

    void UpdateEntryTypeAndStatus(LeaderboardEntryType type, RequestStatus status);
    void UpdatePlayerData(int64_t playerData1, int64_t playerData2);
    // Marks a friend request as deleted.
    void RemoveRequest();

    // The player's team. Neutral values if it is unknown.
    int32_t GetXPLevel() const;
    bool Vip() const;
    CharacterDefines::Type GetCharacter(int32_t slot) const;
    int32_t GetSprite(int32_t slot) const;
    int32_t GetSpriteLevel(int32_t slot) const;

    LeaderboardEntryType EntryType = LeaderboardEntryType::Player;
    RequestStatus Status = RequestStatus::Pending; // of a Request
    int64_t m_playerId = 0;
    int64_t m_score = 0;
    std::string m_name;
    int32_t m_rank = 0; // the league rank
    PlayerSnapshot m_playerData;
    std::optional<TeamSnapshot> m_teamSnapShot; // unpacked from the data; none for rivals and requests
};

// A leaderboard of a live event, or that of the player's friends. It is sorted by score, the highest first;
// equal scores are sorted by name. The getters return -1, null or a neutral value for an invalid index.
class EventLeaderboard {
public:
    using Scores = std::vector<EventLeaderboardScore>;
    using LeaderboardEntryType = EventLeaderboardScore::LeaderboardEntryType;
    using RequestStatus = EventLeaderboardScore::RequestStatus;

    // Without entries the leaderboard becomes empty and keeps its promotion rank.
    void CreateFromServerData(const std::vector<EventLeaderboardEntry>& entries, int32_t rankUpThreshold);
    // Adds the made-up rivals and the open friend requests. `response` may be null.
    void CreateFromFriendLeaderboardResponse(const GetFriendLeaderboardResponse* response);
    // Renews the made-up rivals and the friend requests.
    void LocalRefresh();

    // Each adds nothing for an unknown player, except that UpdateScore adds a row. A lower score is ignored.
    void UpdateScore(int64_t playerId, int64_t newScore, const std::string& playerName);
    void UpdateEntryTypeAndStatus(int64_t playerId, LeaderboardEntryType type, RequestStatus status);
    void UpdateRank(int64_t playerId, int32_t newRank);
    void UpdatePlayerData(int64_t playerId, int64_t playerData1, int64_t playerData2);
    void Sort(bool sortByRank = false);
    void RemoveEntry(int32_t index);
    void RemoveRequest(int32_t index);

    int32_t GetNumEntries() const { return static_cast<int32_t>(m_leaderboard.size()); }
    // The same, but -1 while there is no list yet.
    int32_t GetNumEntriesSafe() const { return m_hasList ? GetNumEntries() : -1; }
    // From 1; 0 for a player who is not listed.
    int32_t GetRanking(int64_t playerId) const;
    // The last rank that is promoted to the next league.
    int32_t GetPromotionRank() const { return m_promotionRank; }

    int64_t GetUserScore(int32_t index) const;
    int64_t GetPlayerId(int32_t index) const;
    int32_t GetUserRank(int32_t index) const;
    int32_t GetUserXP(int32_t index) const;
    bool IsUserVip(int32_t index) const;
    CharacterDefines::Type GetCharacter(int32_t index, int32_t slot) const;
    int32_t GetSprite(int32_t index, int32_t slot) const;
    int32_t GetSpriteLevel(int32_t index, int32_t slot) const;
    std::string GetUserName(int32_t index) const; // the player is "me"
    std::shared_ptr<Picture> GetUserImage(int32_t index) const;
    LeaderboardEntryType GetEntryType(int32_t index) const;
    std::optional<RequestStatus> GetEntryRequestStatus(int32_t index) const;

    // Copies of the rows before and after the player's. Empty if the player is not listed.
    Scores GetLeaderboardScoresAboveId(int64_t playerId) const;
    Scores GetLeaderboardScoresBelowId(int64_t playerId) const;
    // The lowest row with at least this score, or -1.
    int32_t GetNextLeaderboardScoreAboveScoreIndex(int64_t score) const;

    // The keys in the save start with `prefix`. Loading returns an empty leaderboard if there is none.
    static void OnPropertyStoreSave(const EventLeaderboard& leaderboard, PQPropertyList& propertyList,
                                    std::string_view prefix);
    static EventLeaderboard OnPropertyStoreLoad(const PQPropertyList& propertyList, std::string_view prefix);

private:
    const EventLeaderboardScore* At(int32_t index) const;
    Scores::iterator Find(int64_t playerId);
    Scores::const_iterator Find(int64_t playerId) const;
    // A player who is listed twice keeps the higher score.
    void Merge(const std::vector<EventLeaderboardEntry>& entries);
    void AddLocalRows();

    Scores m_leaderboard;
    bool m_hasList = false; // a list may also be empty
    int32_t m_promotionRank = 4;
};

} // namespace Zephrun
