#pragma once

#include "server/friends/BXPluginSocial.h"
#include "server/records/FriendRecords.h"

#include <functional>

namespace Zephrun {

// The player's friends: those who play the game, as the server lists them, and those on social networks. The
// lookups return null, 0 or an empty string if nobody matches.
class ServerDispatchFriends {
public:
    using SplitGroupCallback = std::function<void(BXSocialNetworkType group, std::vector<int64_t> playerIds)>;

    // Takes the friends on social networks.
    void UpdateFriends(const BXPluginSocial::Users& friends) { m_socialFriends = friends; }
    // Takes the server's list. The friends on social networks who are not in it are inactive.
    void PopulateActiveInactiveFriendsList(std::vector<ActiveFriend> activeFriends);
    void OnSocialLogout();

    const std::vector<ActiveFriend>& ActiveFriends() const { return m_activeFriends; }
    const BXPluginSocial::Users& InactiveFriends() const { return m_inactiveFriends; }

    const ActiveFriend* FindUser(int64_t playerId) const;
    std::string GetFacebookID(int64_t playerId) const;
    std::string GetGamecenterID(int64_t playerId) const;
    // `network` receives the network of the id.
    std::string GetPrimarySocialIDWithNetwork(int64_t playerId, BXSocialNetworkType& network) const;
    // Both search the friends of all networks.
    std::shared_ptr<BXSocialUser> FindFacebookFriend(std::string_view id) const;
    std::shared_ptr<BXSocialUser> FindGameCenterFriend(std::string_view id) const {
        return FindFacebookFriend(id);
    }
    std::shared_ptr<Picture> GetFacebookFriendPicture(std::string_view facebookId) const;
    std::shared_ptr<Picture> GetGamecenterFriendPicture(std::string_view gamecenterId) const {
        return GetFacebookFriendPicture(gamecenterId);
    }
    std::shared_ptr<BXSocialUser> GetPrimarySocialUser(int64_t playerId) const;
    std::string GetFriendName(int64_t playerId) const;
    // Also finds the player.
    std::shared_ptr<BXSocialUser> FindSocialUser(std::string_view socialID) const;
    int64_t FindUserId(const BXSocialUser* user) const;
    std::vector<int64_t> GetActiveFriendPlayerIds(BXSocialNetworkType network) const;
    const ActiveFriend* PickRandomFriend() const;

    // Max stands for a friend whom the player knows through no network.
    BXSocialNetworkType GetSocialRelationship(int64_t friendId) const;
    // Groups friends by their relationship and calls the callback once for each group. Skips everybody else.
    void SplitFriendsIntoSocialGroups(std::span<const int64_t> friendIds,
                                      const SplitGroupCallback& callback) const;

    // The picture for a row of a leaderboard: of a friend, the player, or a made-up rival.
    std::shared_ptr<Picture> GetActiveFriendsPicture(int64_t playerId) const;
    // A first name for a player without one. The same player always gets the same name.
    static std::string GetFakeNameFor(int64_t playerId);

private:
    std::vector<ActiveFriend> m_activeFriends;
    BXPluginSocial::Users m_socialFriends;
    BXPluginSocial::Users m_inactiveFriends;
};

} // namespace Zephrun
