#pragma once

#include "server/records/EventRecords.h"
#include "server/records/FriendRecords.h"
#include "server/records/LoginRecords.h"
#include "server/records/PlayerStateRecords.h"
#include "server/records/SessionRecords.h"
#include "standins/server/Database.h"
#include "standins/server/ServerContent.h"
#include "standins/server/ServerEvents.h"

namespace Zephrun {

// The accounts that the stand-in server keeps: profiles, friends, scores and inboxes. `now` is in
// milliseconds since 1970, UTC.
class ServerAccounts {
public:
    ServerAccounts(const std::string& databasePath, const ServerContent& content);

    // The player's id follows from the device's. So if the database is lost, the game finds its own account
    // again, without a profile, and uploads the one that it has.
    static int64_t IdOf(std::string_view deviceId);

    // Creates the account if necessary, and gives it the messages that it has not received yet. Returns false
    // if there are too many accounts for a new one.
    bool LogIn(int64_t player, LoginResponse& response);
    // Also settles the player's live events. The game uploads its runs first.
    void KeepAlive(int64_t player, KeepAliveResponse& response, int64_t now);

    // Deletes everything about the player, also in the friends' lists.
    void Delete(int64_t player);

    GetPlayerStateResponse GetPlayerState(int64_t player);
    PostPlayerStateResponse PostPlayerState(int64_t player, const PostPlayerStateRequest& request,
                                            int64_t now);

    CheckNameResponse ChangeName(int64_t player, const std::string& name);
    UpdateFriendsResponse UpdateFriends(int64_t player, const UpdateFriendsRequest& request);
    CustomFriendResponse ChangeFriend(int64_t player, const CustomFriendRequest& request);
    GetFriendLeaderboardResponse GetFriendLeaderboard(int64_t player);

    GetMessagesResponse GetMessages(int64_t player);
    int64_t LatestMessage(int64_t player); // 0 for an empty inbox
    // Returns false if the player has no account, or has already received a message with this key.
    bool AddMessage(int64_t player, std::string_view key, MessageItem item);
    // Whether the rewards of the gift code have reached the player's profile. Until then the answer to the
    // code may have been lost, so the player can redeem it again.
    bool HasGift(int64_t player, std::string_view code);

    ServerEvents& Events() { return m_events; }

private:
    static constexpr int MaxFriends = 50;
    static constexpr int64_t MaxAccounts = 1000;
    static constexpr int64_t MaxReturnableClaims = 30;

    int32_t StateVersion(int64_t player);
    PlayerStateDataPairArray ReadProfile(int64_t player);
    void Apply(int64_t player, const PlayerStateDataTransaction& transaction, int64_t now);
    void ForgetOldClaims(int64_t player);
    std::vector<ActiveFriend> ActiveFriends(int64_t player);
    void AddFriend(int64_t player, int64_t friendId);

    const ServerContent& m_content;
    Database m_database;
    ServerEvents m_events;
};

} // namespace Zephrun
