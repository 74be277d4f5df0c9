#pragma once

#include "core/systems/MonoSingleton.h"
#include "store/events/EventLeaderboard.h"

namespace Zephrun {

class PQPropertyList;
class ProgressLadder;
class ProgressLadderFriendItem;

// Places the markers of the player and of the player's friends beside the rows of the XP ladder. It has its
// own copy of the friends' leaderboard, from the save or from the last answer of the server.
class ProgressLadderFriendsListManager : public MonoSingleton<ProgressLadderFriendsListManager> {
    REFLECTED
public:
    // The page exists only while it is open. It calls this before it asks for markers.
    void SetProgressLadder(ProgressLadder& ladder) { m_progressLadder = &ladder; }
    // Creates all markers anew.
    void PopulateFriendsList();
    // Moves the player's marker to the XP that the ladder has shown.
    static void UpdateFriendsList();
    void StopUpdatingFriends() { StopRoutines(); }
    // Writes the leaderboard to the error log. For developers.
    void DevPrintValues() const;

protected:
    void OnCreate() override;

private:
    // How many friends are shown beside one level.
    struct FriendsPerLevel {
        int32_t m_levelNumber = 0;
        int32_t m_friendsCount = 0;
    };

    void Event_OnPropertyStoreLoad(PQPropertyList& propertyList);
    void Event_FriendLeaderboardResponse(const GetFriendLeaderboardResponse* response);

    void PlacePlayer();
    void PlaceFriends();
    // Counts the friend. Returns false if the level is full.
    bool TakePlaceOnLevel(int32_t level);
    ProgressLadderFriendItem* MakeMarker(const Ref<Object>& prefab, int32_t xp, int32_t boardIndex);
    // Returns false if the ladder has no place for this XP. The marker then does not move.
    bool Place(ProgressLadderFriendItem& marker) const;

    int32_t m_maxFriendsPerLevel = 4;
    Ref<Object> m_friendListItemPrefab;
    Ref<Object> m_playerItemPrefab;
    Ref<ProgressLadder> m_progressLadder;

    std::vector<FriendsPerLevel> m_friendsPerLevel;
    std::vector<Ref<ProgressLadderFriendItem>> m_friendsList;
    Ref<ProgressLadderFriendItem> m_myself;
    EventLeaderboard m_scoreLeaderboard;
};

} // namespace Zephrun
