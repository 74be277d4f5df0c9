/*
 * Links two views of a friend: the player id that the server uses and the social user with its
 * network id. PopulateActiveInactiveFriendsList takes in the active friends and works out which
 * social friends are not among them. The lookups go from a player id through the active friend to
 * a network id, and from there to the social user with the name and avatar. FindUserId goes the
 * other way. All of them read the same member lists, which a logout empties.
 */
#include "server/friends/ServerDispatchFriends.h"

#include "core/events/PQEventDispatch.h"
#include "platform/objects/Random.h"
#include "server/calls/WQNet.h"
#include "server/friends/FakeFriendsInfo.h"

#include <unordered_set>

namespace Zephrun {
namespace {

// The lookups search the whole list, for each row of a leaderboard. Nobody has that many friends.
constexpr std::size_t maxFriends = 5000;

std::shared_ptr<Picture> AvatarOf(const std::shared_ptr<BXSocialUser>& user) {
    return user ? user->avatarImage : nullptr;
}

} // namespace

void ServerDispatchFriends::PopulateActiveInactiveFriendsList(std::vector<ActiveFriend> activeFriends) {
    m_activeFriends = std::move(activeFriends);
    // Friends past the limit are dropped before the ids are gathered, so their social users count
    // as inactive.
    if (m_activeFriends.size() > maxFriends) m_activeFriends.resize(maxFriends);
    // The views point into the strings of m_activeFriends, which must not change while this set is
    // in use.
    std::unordered_set<std::string_view> activeIds;
    for (const ActiveFriend& active : m_activeFriends) {
        if (active.m_facebookId) activeIds.insert(*active.m_facebookId);
        if (active.m_gamecenterId) activeIds.insert(*active.m_gamecenterId);
    }
    m_inactiveFriends.clear();
    // With social friends "a" and "b" and an active friend whose Facebook id is "a", just "b" is
    // inactive.
    std::ranges::copy_if(m_socialFriends, std::back_inserter(m_inactiveFriends),
                         [&](const auto& user) { return !activeIds.contains(user->id); });
    PQEventDispatch::GenerateEvent(EventNames::OnUpdatedFriendsLists);
}

void ServerDispatchFriends::OnSocialLogout() {
    m_activeFriends.clear();
    m_socialFriends.clear();
    m_inactiveFriends.clear();
}

// The pointer leads into m_activeFriends, so it must not be kept across a new list or a logout.
const ActiveFriend* ServerDispatchFriends::FindUser(int64_t playerId) const {
    const auto found = std::ranges::find(m_activeFriends, playerId, &ActiveFriend::m_playerId);
    return found == m_activeFriends.end() ? nullptr : &*found;
}

std::string ServerDispatchFriends::GetFacebookID(int64_t playerId) const {
    const ActiveFriend* const active = FindUser(playerId);
    return active ? active->m_facebookId.value_or("") : "";
}

std::string ServerDispatchFriends::GetGamecenterID(int64_t playerId) const {
    const ActiveFriend* const active = FindUser(playerId);
    return active ? active->m_gamecenterId.value_or("") : "";
}

// When the player has neither id, the network is still set to GameCenter and the result is empty,
// so check the id before using the network.
std::string ServerDispatchFriends::GetPrimarySocialIDWithNetwork(int64_t playerId,
                                                                 BXSocialNetworkType& network) const {
    std::string id = GetFacebookID(playerId);
    network = id.empty() ? BXSocialNetworkType::GameCenter : BXSocialNetworkType::Facebook;
    return id.empty() ? GetGamecenterID(playerId) : id;
}

// The search covers m_socialFriends without looking at the network, which is why
// GetPrimarySocialUser can pass Game Center ids too.
std::shared_ptr<BXSocialUser> ServerDispatchFriends::FindFacebookFriend(std::string_view id) const {
    const auto found = std::ranges::find(m_socialFriends, id, &BXSocialUser::id);
    return found == m_socialFriends.end() ? nullptr : *found;
}

std::shared_ptr<Picture> ServerDispatchFriends::GetFacebookFriendPicture(std::string_view facebookId) const {
    return AvatarOf(FindFacebookFriend(facebookId));
}

std::shared_ptr<BXSocialUser> ServerDispatchFriends::GetPrimarySocialUser(int64_t playerId) const {
    // Facebook comes first. Unlike GetPrimarySocialIDWithNetwork, this goes on to the Game Center
    // id if the Facebook id has no matching user.
    for (const std::string& id : {GetFacebookID(playerId), GetGamecenterID(playerId)}) {
        const std::shared_ptr<BXSocialUser> user = id.empty() ? nullptr : FindFacebookFriend(id);
        if (user) return user;
    }
    return nullptr;
}

std::string ServerDispatchFriends::GetFriendName(int64_t playerId) const {
    const std::shared_ptr<BXSocialUser> user = GetPrimarySocialUser(playerId);
    return user ? user->name : "";
}

std::shared_ptr<BXSocialUser> ServerDispatchFriends::FindSocialUser(std::string_view socialID) const {
    if (std::shared_ptr<BXSocialUser> user = FindFacebookFriend(socialID)) return user;
    const std::shared_ptr<BXSocialUser> me = BXPluginSocial::Me();
    return me && me->id == socialID ? me : nullptr;
}

int64_t ServerDispatchFriends::FindUserId(const BXSocialUser* user) const {
    // Must come before the next test: with nobody logged in, Me() is null too, and a null user
    // would pass for the local player.
    if (!user) return 0;
    if (user == BXPluginSocial::Me().get()) return WQNet::LocalPlayerId();
    for (const ActiveFriend& active : m_activeFriends) {
        // A missing id is an empty optional, which equals no string. The result is 0 if no friend
        // matches.
        if (active.m_facebookId == user->id || active.m_gamecenterId == user->id) return active.m_playerId;
    }
    return 0;
}

std::vector<int64_t> ServerDispatchFriends::GetActiveFriendPlayerIds(BXSocialNetworkType network) const {
    std::vector<int64_t> playerIds;
    for (const ActiveFriend& active : m_activeFriends) {
        // Any network but Facebook, Max included, selects the Game Center id.
        const auto& id =
            network == BXSocialNetworkType::Facebook ? active.m_facebookId : active.m_gamecenterId;
        if (id && !id->empty()) playerIds.push_back(active.m_playerId);
    }
    return playerIds;
}

const ActiveFriend* ServerDispatchFriends::PickRandomFriend() const {
    if (m_activeFriends.empty()) return nullptr;
    return &m_activeFriends[Random::Range(0, static_cast<int>(m_activeFriends.size()))];
}

// An id alone is not enough: the user must also be found among the friends of that network.
// Otherwise the answer is Max.
BXSocialNetworkType ServerDispatchFriends::GetSocialRelationship(int64_t friendId) const {
    const std::string facebookId = GetFacebookID(friendId);
    if (!facebookId.empty() && FindFacebookFriend(facebookId)) return BXSocialNetworkType::Facebook;
    const std::string gamecenterId = GetGamecenterID(friendId);
    if (!gamecenterId.empty() && FindGameCenterFriend(gamecenterId)) return BXSocialNetworkType::GameCenter;
    return BXSocialNetworkType::Max;
}

void ServerDispatchFriends::SplitFriendsIntoSocialGroups(std::span<const int64_t> friendIds,
                                                         const SplitGroupCallback& callback) const {
    // Indexed by the network's value, so slot 2 (Max) takes active friends without a social tie.
    // Ids that are not active friends are left out. The callback runs once for each group that has
    // members, in the order Facebook, GameCenter, Max.
    std::array<std::vector<int64_t>, 3> groups;
    for (const int64_t id : friendIds) {
        if (FindUser(id)) groups[static_cast<std::size_t>(GetSocialRelationship(id))].push_back(id);
    }
    for (std::size_t group = 0; group < groups.size(); ++group) {
        if (!groups[group].empty())
            callback(static_cast<BXSocialNetworkType>(group), std::move(groups[group]));
    }
}

std::shared_ptr<Picture> ServerDispatchFriends::GetActiveFriendsPicture(int64_t playerId) const {
    // Negative ids belong to the made-up rivals, which are not in the lists here.
    if (playerId < 0) {
        const FakeFriendsInfo* const rivals = FakeFriendsInfo::Instance();
        return rivals ? rivals->GetFakeFriendsPicture(playerId) : nullptr;
    }
    if (playerId == WQNet::LocalPlayerId()) return AvatarOf(BXPluginSocial::Me());
    // Needed just for the call; its value is not used.
    BXSocialNetworkType network;
    return GetFacebookFriendPicture(GetPrimarySocialIDWithNetwork(playerId, network));
}

} // namespace Zephrun
