#pragma once

#include "server/codec/PQNetSerializableObject.h"

// Records of the player's friends.
namespace Zephrun {

// A friend who plays the game.
struct ActiveFriend : PQNetSerializableObject<ActiveFriend> {
    REFLECTED_RECORD
    static constexpr int32_t AddedByCode = 1;

    int64_t m_playerId = 0;
    std::optional<std::string> m_facebookId;
    std::optional<std::string> m_gamecenterId;
    int32_t m_type = 0; // AddedByCode, or another number for a friend of a social network
};

// A friend of the player on a social network, who may not play the game.
struct FriendEntry : PQNetSerializableObject<FriendEntry> {
    REFLECTED_RECORD
    enum FriendType : int32_t { Facebook = 0, Gamecenter = 1 };

    int32_t m_type = 0;
    std::string m_friendId;
};

struct UpdateFriendsRequest : PQNetSerializableObject<UpdateFriendsRequest> {
    REFLECTED_RECORD
    int64_t m_friendListsHash = 0;
    std::vector<FriendEntry> m_socialFriends;
};

struct UpdateFriendsResponse : PQNetSerializableObject<UpdateFriendsResponse> {
    REFLECTED_RECORD
    int32_t m_status = 0;
    std::vector<ActiveFriend> m_activeFriends;
};

struct CustomFriendRequest : PQNetSerializableObject<CustomFriendRequest> {
    REFLECTED_RECORD
    enum FriendAction : int32_t { Add = 1, Remove = 2 };

    int32_t m_action = 0;
    std::string m_friendCode; // to add a friend
    int64_t m_friendId = 0;   // to remove one
};

struct CustomFriendResponse : PQNetSerializableObject<CustomFriendResponse> {
    REFLECTED_RECORD
    enum FriendResultCode : int32_t {
        OK = 1,
        NotFound = 2,
        FriendsLimitReached = 3,
        FriendAlreadyInList = 4
    };

    int32_t m_status = 0;
    int32_t m_result = 0; // a FriendResultCode, or 0 if the call failed
    std::optional<std::vector<ActiveFriend>> m_activeFriends;
};

} // namespace Zephrun
