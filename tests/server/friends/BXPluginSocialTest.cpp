/*
 * Follows logins, logouts, friend lists and friend pictures of the social plugin through the
 * events it raises. A recorder component registers for these events and appends a word for each,
 * so a test compares one string to check both which events came and in what order. TakeEvents
 * empties that string, so each check sees what happened since the one before. Time passes only
 * through RunFrames, which lets the tests step over long waits.
 */
#include "server/friends/BXPluginSocial.h"
#include "core/events/PQEventDispatch.h"
#include "core/save/PQPropertyList.h"
#include "platform/drawing/pictures/Picture.h"
#include "platform/objects/Object.h"
#include "publisher/session/MarovoSDKInit.h"
#include "tests/platform/EngineTest.h"

namespace Zephrun {
namespace {

class SocialEventRecorder : public Component {
    REFLECTED
public:
    std::string m_heard;

protected:
    void OnStart() override {
        // Registering happens at the start of the component, so events raised before then are not
        // recorded.
        for (const BusEventInfo& event :
             {BusEventInfo(EventNames::OnSocialLoginStarted), BusEventInfo(EventNames::OnSocialLoginSuccess),
              BusEventInfo(EventNames::OnSocialLoginFail), BusEventInfo(EventNames::OnSocialLoginComplete),
              BusEventInfo(EventNames::OnSocialLogoutSuccess), BusEventInfo(EventNames::OnSocialLogoutFail),
              BusEventInfo(EventNames::OnSocialGetFriends), BusEventInfo(EventNames::OnSocialImageLoaded)})
            PQEventDispatch::RegisterInterest(event, this);
    }

private:
    void Event_OnSocialLoginStarted() { m_heard += "started "; }
    void Event_OnSocialLoginSuccess(BXSocialUser& user) { m_heard += "in:" + user.name + " "; }
    void Event_OnSocialLoginFail(BXSocialNetworkType) { m_heard += "failed "; }
    void Event_OnSocialLoginComplete() { m_heard += "complete "; }
    void Event_OnSocialLogoutSuccess(BXSocialUser&) { m_heard += "out "; }
    void Event_OnSocialLogoutFail(BXSocialNetworkType) { m_heard += "still out "; }
    void Event_OnSocialGetFriends(const BXPluginSocial::Users& friends) {
        m_heard += Format("friends:{0} ", friends.size());
    }
    void Event_OnSocialImageLoaded(const std::string& id) { m_heard += "image:" + id + " "; }
};
// Each event registered in OnStart has a handler here, named Event_ and then the name of the
// event. A new event needs an entry in both places.
DESCRIBE(SocialEventRecorder, Component, Event_OnSocialLoginStarted, Event_OnSocialLoginSuccess,
         Event_OnSocialLoginFail, Event_OnSocialLoginComplete, Event_OnSocialLogoutSuccess,
         Event_OnSocialLogoutFail, Event_OnSocialGetFriends, Event_OnSocialImageLoaded)

class BXPluginSocialTest : public EngineTest {
protected:
    // The plugin and the recorder are members and exist before this body runs. The frame then
    // starts them, so the recorder listens before a test begins.
    BXPluginSocialTest() { RunFrames(1); }

    std::string TakeEvents() { return std::exchange(m_recorder.m_heard, {}); }

    BXPluginSocial& m_plugin = Object::Make("social").Add<BXPluginSocial>();
    SocialEventRecorder& m_recorder = Object::Make("recorder").Add<SocialEventRecorder>();
};

TEST_F(BXPluginSocialTest, WithoutALoginTheStartCompletesByATimeout) {
    BXPluginSocial::InitialAutoLogin();
    // After 24.9 seconds nothing has been announced, and after 25.2 the start counts as complete
    // although nobody logged in. Code that waits for the friends is therefore not held up for
    // good.
    RunFrames(249, 0.1);
    EXPECT_EQ(TakeEvents(), "");
    EXPECT_FALSE(BXPluginSocial::IsFriendsComplete());
    RunFrames(3, 0.1);
    EXPECT_EQ(TakeEvents(), "complete ");
    EXPECT_TRUE(BXPluginSocial::IsFriendsComplete());
    EXPECT_FALSE(BXPluginSocial::Me());
    // Without a user the logout reports failure.
    BXPluginSocial::Logout();
    EXPECT_EQ(TakeEvents(), "still out ");
}

TEST_F(BXPluginSocialTest, ALoginTakesThePublishersAccountAndIsRepeatedAtTheNextStart) {
    MarovoSDKInit::Instance().Open_id =
        "4b1f0c9d27e85a63f70e91c84dd25b3a6e0f1897"; // one of the made-up friends
    BXPluginSocial::Login();
    // The success event comes before the started event, and the recorded order pins that.
    EXPECT_EQ(TakeEvents(), "in:林夏 started ");
    EXPECT_EQ(BXPluginSocial::Me()->id, MarovoSDKInit::Instance().Open_id);
    BXPluginSocial::RequestFriendsList(BXSocialNetworkType::Facebook);
    // A repeated request announces the list again, even though the friends are already known.
    BXPluginSocial::RequestFriendsList(BXSocialNetworkType::Facebook);
    EXPECT_EQ(TakeEvents(), "friends:8 friends:8 ");

    PQPropertyList save;
    // The save is written while the user is logged in and so carries the wish to log in again. It
    // is loaded after the logout, which stands for the next start of the game.
    PQEventDispatch::GenerateEvent(EventNames::OnPropertyStoreSave, save);
    EXPECT_TRUE(save.AsBool("SocialAutoLogin"));
    BXPluginSocial::Logout();
    EXPECT_EQ(TakeEvents(), "out complete ");
    EXPECT_TRUE(BXPluginSocial::Friends().empty());
    PQEventDispatch::GenerateEvent(EventNames::OnPropertyStoreLoad, save);
    BXPluginSocial::InitialAutoLogin();
    EXPECT_EQ(TakeEvents(), "in:林夏 started ");
}

TEST_F(BXPluginSocialTest, AFriendListEndsAtItsLastCompletePair) {
    // A message has the network, the number of friends and then an id and a name for each, one per
    // line. In the third message 3 friends are promised, but the second one has no name, so just
    // Ann is taken. A count that is not a number gives no friends.
    for (const auto& [message, count] :
         std::initializer_list<std::pair<std::string, std::size_t>>{{"fb\nmany\n1\nAnn\n", 0},
                                                                    {"fb", 0},
                                                                    {"fb\n3\n1\nAnn\n2\n", 1},
                                                                    {"gc\n2\n1\nAnn\n2\nBob\n", 2}}) {
        BXPluginSocial::OnGetFriends(message);
        EXPECT_EQ(BXPluginSocial::Friends().size(), count) << message;
    }
}

TEST_F(BXPluginSocialTest, FriendsReceiveThePlaceholderOneAfterAnother) {
    const std::shared_ptr<Picture> icon = Picture::White();
    // Writes the member through its reflected description, by name. It must be set before the wait
    // below, as the friends receive this very picture.
    Property(BXPluginSocial::s_class, "m_placeholderFriendIcon").Write(&m_plugin, &icon);
    BXPluginSocial::OnGetFriends("fb\n2\n1\nAnn\n2\nBob\n");
    // Drops the event for the new list, so that only image events are compared below.
    TakeEvents();
    RunFrames(100, 0.1); // the first starts within 5 seconds and takes up to 4
    EXPECT_EQ(TakeEvents(), "image:1 ");
    EXPECT_EQ(BXPluginSocial::Friends()[0]->avatarImage, icon);
    // After 10 seconds the second friend still has no picture, so the pictures are not handed out
    // together.
    EXPECT_FALSE(BXPluginSocial::Friends()[1]->avatarImage);
    // By 15 seconds the second one has followed.
    RunFrames(50, 0.1);
    EXPECT_EQ(TakeEvents(), "image:2 ");
}

} // namespace
} // namespace Zephrun
