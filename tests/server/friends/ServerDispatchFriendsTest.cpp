/*
 * Checks how the friends known to the server are joined with the users of social networks, and two
 * helpers for names and pictures. The fixture passes in the users first and then the server's
 * list, with a case for a match by each kind of id, for an id without a user and for a friend
 * added by code. The tests then look up names, pictures and ids in both directions and sort
 * players into groups.
 */
#include "server/friends/ServerDispatchFriends.h"
#include "platform/drawing/pictures/Picture.h"
#include "platform/objects/Object.h"
#include "platform/text/Format.h"
#include "server/friends/PQSociaIImageHelper.h"
#include "tests/platform/EngineTest.h"

#include <set>

namespace Zephrun {
namespace {

using enum BXSocialNetworkType;

std::shared_ptr<BXSocialUser> UserWith(BXSocialNetworkType network, std::string id, std::string name) {
    // Each user gets a picture object of their own, so comparing pointers shows whose picture was
    // returned.
    return std::make_shared<BXSocialUser>(
        BXSocialUser{network, std::move(id), std::move(name), Picture::FromPixels(Pixels({1, 1}))});
}

class ServerDispatchFriendsTest : public EngineTest {
protected:
    ServerDispatchFriendsTest() {
        m_friends.UpdateFriends({m_ann, m_bob, m_cem});
        // Player 11 has a Game Center id that belongs to Bob, who is a Facebook user here. Player
        // 12 has an id that no user has.
        m_friends.PopulateActiveInactiveFriendsList(
            {{.m_playerId = 10, .m_facebookId = "ann"},
             {.m_playerId = 11, .m_gamecenterId = "bob"},
             {.m_playerId = 12, .m_facebookId = "gone"},
             {.m_playerId = 13, .m_type = ActiveFriend::AddedByCode}});
    }

    std::shared_ptr<BXSocialUser> m_ann = UserWith(Facebook, "ann", "Ann");
    std::shared_ptr<BXSocialUser> m_bob = UserWith(Facebook, "bob", "Bob");
    std::shared_ptr<BXSocialUser> m_cem = UserWith(GameCenter, "cem", "Cem");
    ServerDispatchFriends m_friends;
};

TEST_F(ServerDispatchFriendsTest, MatchesTheServersFriendsWithThoseOnSocialNetworks) {
    // Cem is the one user without a player in the server's list, so he alone is inactive.
    EXPECT_EQ(m_friends.InactiveFriends(), BXPluginSocial::Users{m_cem});
    EXPECT_EQ(m_friends.GetFriendName(10), "Ann");
    EXPECT_EQ(m_friends.GetFriendName(11), "Bob");
    EXPECT_EQ(m_friends.GetFriendName(12), "");
    EXPECT_EQ(m_friends.GetActiveFriendsPicture(11), m_bob->avatarImage);
    EXPECT_EQ(m_friends.GetActiveFriendsPicture(12), nullptr);
    EXPECT_EQ(m_friends.FindUserId(m_bob.get()), 11);
    // 0 stands for a user without a player.
    EXPECT_EQ(m_friends.FindUserId(m_cem.get()), 0);
    // This goes by the ids from the server and not by the users found: 12 is listed although its
    // user is unknown, and 11 is not, although Bob is on Facebook.
    EXPECT_EQ(m_friends.GetActiveFriendPlayerIds(Facebook), (std::vector<int64_t>{10, 12}));

    m_friends.OnSocialLogout();
    EXPECT_EQ(m_friends.FindUser(10), nullptr);
    EXPECT_EQ(m_friends.PickRandomFriend(), nullptr);
}

TEST_F(ServerDispatchFriendsTest, GroupsFriendsByTheirNetwork) {
    std::string groups;
    // Writes each group as its enum value and its ids, so that one string shows the groups, their
    // order and their members.
    const auto add = [&](BXSocialNetworkType group, const std::vector<int64_t>& ids) {
        groups += Format("{0}:", static_cast<int32_t>(group));
        for (const int64_t id : ids) groups += Format(" {0}", id);
        groups += "; ";
    };
    // The unknown player 99 is dropped. Players 13 and 12, who have no matching user, share the
    // last group and keep their order from the input.
    m_friends.SplitFriendsIntoSocialGroups(std::vector<int64_t>{13, 99, 11, 12, 10}, add);
    EXPECT_EQ(groups, "0: 10; 1: 11; 2: 13 12; ");
    // With no known player the callback is not called at all, so the text stays as it was.
    m_friends.SplitFriendsIntoSocialGroups(std::vector<int64_t>{99}, add);
    EXPECT_EQ(groups, "0: 10; 1: 11; 2: 13 12; ");
}

TEST(MadeUpNames, AreTheSameForEachPlayer) {
    std::set<std::string> names;
    // All 218 names differ, and then they repeat: 218 gets the name of 0. Negative ids count back
    // from the end, so -1 gets the name of 217, where a plain remainder would give -1.
    for (int64_t id = 0; id < 218; ++id) names.insert(ServerDispatchFriends::GetFakeNameFor(id));
    EXPECT_EQ(names.size(), 218);
    EXPECT_EQ(ServerDispatchFriends::GetFakeNameFor(0), ServerDispatchFriends::GetFakeNameFor(218));
    EXPECT_EQ(ServerDispatchFriends::GetFakeNameFor(-1), ServerDispatchFriends::GetFakeNameFor(217));
    // The smallest int64_t has no positive counterpart, so code that merely negates the id would
    // overflow.
    EXPECT_FALSE(ServerDispatchFriends::GetFakeNameFor(std::numeric_limits<int64_t>::min()).empty());
}

using NativeImageTest = EngineTest;
TEST_F(NativeImageTest, OnlyARegisteredBufferBecomesAPicture) {
    const std::vector<std::byte> buffer(PQSociaIImageHelper::BufferSize, std::byte(0xFF));
    const std::string token = PQSociaIImageHelper::RegisterBuffer(
        std::span<const std::byte, PQSociaIImageHelper::BufferSize>(buffer));
    const std::shared_ptr<Picture> other = Picture::White();
    EXPECT_EQ(PQSociaIImageHelper::getImage(token, other)->Size(), glm::vec2(128));
    // The token with a digit added and the address of the buffer are both refused, so neither a
    // similar number nor a raw pointer is taken for a token. In each case the caller's own picture
    // comes back.
    for (const std::string& unknown : {std::string(), std::string("0"), std::string("-1"), token + "0",
                                       ToText(reinterpret_cast<int64_t>(buffer.data()))})
        EXPECT_EQ(PQSociaIImageHelper::getImage(unknown, other), other) << unknown;
}

} // namespace
} // namespace Zephrun
