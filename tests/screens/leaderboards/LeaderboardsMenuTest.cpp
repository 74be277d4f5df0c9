#include "screens/leaderboards/LeaderboardsMenu.h"

#include "core/events/PQEventDispatch.h"
#include "platform/files/Files.h"
#include "platform/interface/LineLayout.h"
#include "platform/interface/ScrollView.h"
#include "platform/interface/Text.h"
#include "profile/PlayerStateWriter.h"
#include "screens/leaderboards/LeaderboardController.h"
#include "screens/leaderboards/LeaderboardUIEntry.h"
#include "server/ServerDispatch.h"
#include "server/calls/WQNet.h"
#include "server/friends/BXPluginSocial.h"
#include "standins/server/StandInServer.h"
#include "tests/GameTest.h"
#include "ui/stacks/DialogSystem.h"

namespace Zephrun {
namespace {

class LeaderboardsPage : public GameTest {
protected:
    LeaderboardsPage() { SetSetting("standInServer.content", "standins/server.xml"); }

    void LogIn() {
        Start();
        RunUntil([] { return ServerDispatch::IsServerOnline(); });
    }
    void Open() {
        TapAndWait("start");
        TapAndWait("leaderboards");
        RunFor(1); // the list scrolls to the player
    }
    void AddFriend(std::string_view code) {
        TapAndWait("addFriend");
        TypeText(code);
        TapAndWait("add");
        RunFor(2);
    }
    static void SetBestScore(int64_t score) {
        PlayerStateWriter writer("The test's best score");
        writer.PlayerState.SetBestScore(score, {});
        writer.Dispose();
    }

    // Every row in the list's order, as "name score".
    static std::vector<std::string> Rows() {
        std::vector<std::string> rows;
        for (const LeaderboardUIEntry* row : ShownRows())
            rows.push_back(TextOf(*row, "name") + " " + TextOf(*row, "score"));
        return rows;
    }
    // Gives a row's card a unique name, so that a test can tap it.
    static void NameCardOf(std::string_view player, std::string_view cardName) {
        for (const LeaderboardUIEntry* row : ShownRows()) {
            if (TextOf(*row, "name") == player) row->Owner().FindChild("card")->SetName(cardName);
        }
    }

private:
    static std::vector<LeaderboardUIEntry*> ShownRows() {
        std::vector<LeaderboardUIEntry*> rows;
        for (const auto& child : Scenes::FindObject("rows")->Children()) {
            if (child->IsActive()) rows.push_back(child->Get<LeaderboardUIEntry>());
        }
        return rows;
    }
    static std::string TextOf(const LeaderboardUIEntry& row, std::string_view label) {
        const Object* const object = row.Owner().FindDescendant(label);
        return object ? object->Get<Text>()->text : std::string();
    }
};

const std::vector<std::string> s_onlyRivals{
    "云雀 2,000,000", "小帆 1,300,000", "布丁 850,000",  "岚岚 550,000", "克洛坎 350,000", "石头 230,000",
    "维可 150,000",   "朵朵 95,000",    "布拉卡 60,000", "阿禾 40,000",  "安布里 26,000",  "米粒 17,000",
    "芬洛 11,000",    "豆豆 7,000",     "薇迪 4,500",    "小满 3,000",   "佩拉 1,800",     "我 0"};

TEST_F(LeaderboardsPage, ListsTheRivalsAtOnceAlsoOffline) {
    SetSetting("gameServer.host", "none");
    Start();
    Open();
    EXPECT_EQ(Rows(), s_onlyRivals);
    EXPECT_TRUE(IsVisible("playerCard")); // the last row
    RunFor(3);                            // after its second attempt to log in, the game waits for 30 s
    EXPECT_EQ(CountAllocations(1), 0);
}

TEST_F(LeaderboardsPage, AFriendAddedByCodeIsFocusedAndCanBeRemoved) {
    LogIn();
    Open();
    const auto& list = *Scenes::FindObject("board")->Get<ScrollView>();
    ASSERT_LT(list.Position().y, 0.1f); // at the player, who is last

    AddFriend("STAR9001");
    std::vector<std::string> withFriend = s_onlyRivals;
    withFriend.insert(withFriend.begin() + 5, "星河 240,000");
    EXPECT_EQ(Rows(), withFriend);
    EXPECT_GT(list.Position().y, 0.7f);

    NameCardOf("星河", "friend");
    TapAndWait("friend");
    EXPECT_TRUE(Shows("星河|最高分|240,000")) << ScreenText();
    Tap("remove");
    Tap("cancelRemoval");
    Tap("remove");
    Tap("confirmRemoval");
    RunFor(1);
    WaitForPages();
    EXPECT_TRUE(Shows("已经移除这位好友。")) << ScreenText();
    EXPECT_EQ(Rows(), s_onlyRivals);
    TapAndWait("confirm");
    EXPECT_EQ(Rows(), s_onlyRivals); // also after the server's next answer
}

TEST_F(LeaderboardsPage, ThePlayersRowSaysMeWhateverTheirName) {
    LogIn();
    Open();
    TapAndWait("changeName");
    Tap("name");
    TypeText("追风\n");
    RunFor(2);
    TapAndWait("confirm");
    EXPECT_EQ(Rows().back(), "我 0");
}

TEST_F(LeaderboardsPage, AddingAFriendAgainSaysSo) {
    LogIn();
    Open();
    AddFriend("wren 2026");
    EXPECT_FALSE(Shows("你们已经是好友了"));
    const std::vector<std::string> withFriend = Rows();
    AddFriend("WREN2026");
    EXPECT_TRUE(Shows("你们已经是好友了")) << ScreenText();
    TapAndWait("confirm");
    EXPECT_EQ(Rows(), withFriend);
}

TEST_F(LeaderboardsPage, ALongNameEndsWithinItsRowAndItsDialog) {
    const std::string name(40, 'W'), server = DataFolder() / "server.xml";
    Files::WriteWhole(server, "<server><player id='1' code='STAR9001' name='" + name + "'/></server>");
    SetSetting("standInServer.content", server);
    LogIn();
    Open();
    AddFriend("STAR9001");
    NameCardOf(name, "friend");
    const auto fits = [](Object& label) {
        return label.Get<Text>()->Width() <= label.Get<Rectangle>()->Size().x;
    };
    EXPECT_TRUE(fits(*Scenes::FindObject("friend")->FindDescendant("name")));
    TapAndWait("friend");
    EXPECT_TRUE(fits(*Scenes::FindObject("friend_info")->FindDescendant("title")));
}

TEST_F(LeaderboardsPage, ShowsWhyARequestFailedUntilThePlayerRemovesIt) {
    LogIn();
    Open();
    AddFriend("NOBODY12");
    EXPECT_TRUE(Shows("NOBODY12|没有找到这位好友|")) << ScreenText();
    Tap("removeRequest");
    RunFor(0.2);
    EXPECT_EQ(Rows(), s_onlyRivals);
}

TEST_F(LeaderboardsPage, PullingTheListDownFetchesItAndClosesTheGap) {
    LogIn();
    Open();
    SetBestScore(30'000); // listed by the next answer
    auto& list = *Scenes::FindObject("board")->Get<ScrollView>();
    const auto& layout = *Scenes::FindObject("rows")->Get<VerticalLayout>();
    const float padding = layout.before;
    list.SetPosition({0, 1});

    Press("board");
    for (int step = 1; step <= 20; ++step) Move({0, -20 * step});
    RunFor(0.4);
    EXPECT_TRUE(IsVisible("release"));
    EXPECT_EQ(Rows(), s_onlyRivals);
    Lift();
    RunFor(1);
    EXPECT_EQ(layout.before, padding);
    EXPECT_EQ(Rows()[10], "我 30,000");
    EXPECT_GT(list.Position().y, 0.9f) << "a refresh does not scroll";
}

TEST_F(LeaderboardsPage, ALateAnswerLeavesTheListWhereThePlayerHasScrolledIt) {
    LogIn();
    Open();
    auto& list = *Scenes::FindObject("board")->Get<ScrollView>();
    list.SetPosition({0, 1});
    RunFor(0.1);
    SetBestScore(2000);
    LeaderboardController::RequestFetchFriendsLeaderboard(0);
    RunFor(1);
    EXPECT_EQ(Rows()[16], "我 2,000");
    EXPECT_GT(list.Position().y, 0.9f);
}

TEST_F(LeaderboardsPage, ThePlayersRowOffersTheSocialLogin) {
    LogIn();
    Open();
    Tap("connect");
    RunUntil([] { return BXPluginSocial::IsSocialLoggedIn(); });
    EXPECT_FALSE(IsVisible("connect")) << "a second tap would log out";
    EXPECT_TRUE(IsVisible("picture"));
    WaitForPages();
    EXPECT_TRUE(DialogSystem::Instance()->IsPageOpen(DialogPageIdentifier::facebook_login_confirm));
    TapAndWait("close");
    EXPECT_TRUE(IsVisible("playerCard"));
    EXPECT_FALSE(IsVisible("connect"));
}

TEST_F(LeaderboardsPage, ListsTheFriendsOfTheSocialAccountAfterTheLogin) {
    LogIn();
    Open();
    Tap("connect");
    const auto lists = [](std::string_view row) { return std::ranges::count(Rows(), row) == 1; };
    RunUntil([&] { return lists("林夏 15,400") && lists("阿岚 52,800"); }, 60);
}

TEST_F(LeaderboardsPage, ListsTheFriendsAgainAfterTheSessionWasLost) {
    LogIn();
    Open();
    AddFriend("STAR9001");
    RunFor(30); // by then the game has sent its list of friends, whose answer also fetches the leaderboard
    const auto listsFriend = [] { return std::ranges::count(Rows(), "星河 240,000") == 1; };
    WQNet::SetAuthenticationToken("expired");
    LeaderboardController::RequestFetchFriendsLeaderboard(0);
    RunUntil([&] { return !listsFriend(); });
    SetBestScore(1); // its upload notices that the session has ended
    RunUntil(listsFriend, 60);
}

TEST_F(LeaderboardsPage, FetchesAreLimited) {
    SetSetting("gameServer.host", "none");
    Start();
    LeaderboardController& controller = *LeaderboardController::Instance();
    constexpr float period = 512;
    EXPECT_TRUE(controller.TryToFetchFriendsLeaderboard(period));
    EXPECT_FALSE(controller.TryToFetchFriendsLeaderboard(period));
    Time::SetUptime(Time::Uptime() + std::chrono::milliseconds(1)); // like a real clock within a frame
    EXPECT_FALSE(controller.TryToFetchFriendsLeaderboard(0));
    PassTime(std::chrono::seconds(513));
    RunFrame();
    EXPECT_TRUE(controller.TryToFetchFriendsLeaderboard(period));
}

TEST_F(LeaderboardsPage, ThePlayerHasOneRowAfterGettingAnotherId) {
    SetSetting("gameServer.host", "none");
    Start();
    LeaderboardController& controller = *LeaderboardController::Instance();
    EventLeaderboard& leaderboard = *controller.ScoreLeaderboard();
    constexpr int64_t formerId = 4711;
    leaderboard.UpdateScore(formerId, 500, "");
    leaderboard.UpdateEntryTypeAndStatus(formerId, EventLeaderboard::LeaderboardEntryType::Player,
                                         EventLeaderboard::RequestStatus::Pending);
    controller.AddLocalScore();
    EXPECT_EQ(leaderboard.GetRanking(formerId), 0);
    EXPECT_EQ(leaderboard.GetRanking(ServerDispatch::SafeLocalPlayerID()), 1);
}

TEST_F(LeaderboardsPage, AnOvertakenFriendGetsOneNotification) {
    LogIn();
    Open();
    AddFriend("WREN2026"); // 8200 points
    SetBestScore(9000);    // also more than four of the rivals have
    EXPECT_EQ(GameServer()->NotificationCount(), 0);
    for (int i = 0; i < 2; ++i) {
        LeaderboardController::RequestFetchFriendsLeaderboard(0);
        RunFor(1);
    }
    EXPECT_EQ(GameServer()->NotificationCount(), 1);
    EXPECT_EQ(Rows()[13], "我 9,000");
}

} // namespace
} // namespace Zephrun
