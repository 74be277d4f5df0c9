#include "screens/leaderboards/LeaderboardsMenu.h"

#include "core/events/PQEventDispatch.h"
#include "platform/interface/LineLayout.h"
#include "platform/interface/ScrollView.h"
#include "platform/interface/Text.h"
#include "profile/PlayerStateWriter.h"
#include "screens/leaderboards/LeaderboardController.h"
#include "screens/leaderboards/LeaderboardUIEntry.h"
#include "server/ServerDispatch.h"
#include "server/calls/WQNet.h"
#include "tests/GameTest.h"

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
    // What the dialog "player_code" does.
    static void AddFriend(const std::string& code) {
        ServerDispatch::Instance()->RequestAddCustomFriend(code);
        FriendRequestManager::Instance()->AddRequest(code);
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
    static bool Shows(std::string_view texts) { return ScreenText().find(texts) != std::string::npos; }
    // Gives a row's card a unique name, so that a test can tap it.
    static void NameCardOf(std::string_view player, std::string_view cardName) {
        for (const LeaderboardUIEntry* row : ShownRows()) {
            if (TextOf(*row, "name") == player) row->Owner().FindChild("card")->SetName(cardName);
        }
    }
    static std::size_t CountCalls(std::string_view operation) {
        const std::string log = WQNet::GetLogFileAsWholeString();
        std::size_t count = 0;
        for (std::size_t at = 0; (at = log.find(operation, at)) != log.npos; ++at) ++count;
        return count;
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

const std::vector<std::string> s_onlyRivals{"维尔科 150,000", "布拉卡 60,000", "昂布里 26,000", "芬洛 11,000",
                                            "温蒂 4,500",     "佩拉 1,800",    "我 0"};

TEST_F(LeaderboardsPage, ListsTheRivalsAtOnceAlsoOffline) {
    SetSetting("gameServer.host", "none");
    Start();
    Open();
    EXPECT_EQ(Rows(), s_onlyRivals);
    EXPECT_TRUE(IsVisible("playerCard")); // the last row
    EXPECT_EQ(CountAllocations(1), 0);
}

TEST_F(LeaderboardsPage, AFriendAddedByCodeIsFocusedAndCanBeRemoved) {
    LogIn();
    Open();
    const auto& list = *Scenes::FindObject("board")->Get<ScrollView>();
    ASSERT_LT(list.Position().y, 0.1f); // at the player, who is last

    AddFriend("STAR9001");
    RunFor(2);
    std::vector<std::string> withFriend = s_onlyRivals;
    withFriend.insert(withFriend.begin(), "星河 240,000");
    EXPECT_EQ(Rows(), withFriend);
    EXPECT_GT(list.Position().y, 0.9f);

    NameCardOf("星河", "friend");
    TapAndWait("friend");
    EXPECT_TRUE(Shows("星河|最高分|240,000")) << ScreenText();
    Tap("remove");
    RunFor(1);
    WaitForPages();
    EXPECT_TRUE(Shows("已经移除这位好友。")) << ScreenText();
    EXPECT_EQ(Rows(), s_onlyRivals);
    TapAndWait("confirm");
    EXPECT_EQ(Rows(), s_onlyRivals); // also after the server's next answer
}

TEST_F(LeaderboardsPage, ShowsWhyARequestFailedUntilThePlayerRemovesIt) {
    LogIn();
    Open();
    AddFriend("NOBODY12");
    RunFor(2);
    EXPECT_TRUE(Shows("NOBODY12|没有找到这位好友|")) << ScreenText();
    Tap("removeRequest");
    RunFor(0.2);
    EXPECT_EQ(Rows(), s_onlyRivals);
}

TEST_F(LeaderboardsPage, PullingTheListDownFetchesItOnceAndClosesTheGap) {
    LogIn();
    Open();
    SetServerImmediate(false);
    const auto& layout = *Scenes::FindObject("rows")->Get<VerticalLayout>();
    const float padding = layout.before;
    Scenes::FindObject("board")->Get<ScrollView>()->SetPosition({0, 1});
    const std::size_t calls = CountCalls("GetFriendLeaderboard : response");

    Press("board");
    for (int step = 1; step <= 20; ++step) Move({0, -20 * step});
    RunFor(0.4);
    EXPECT_TRUE(IsVisible("release"));
    Lift();
    EXPECT_EQ(CountCalls("GetFriendLeaderboard : response"), calls + 1);
    RunUntil([&] { return layout.before == padding && !IsVisible("refreshing"); });
    EXPECT_EQ(Rows(), s_onlyRivals);
}

TEST_F(LeaderboardsPage, AnOvertakenFriendGetsOneNotification) {
    LogIn();
    AddFriend("WREN2026"); // 8200 points
    Open();
    ASSERT_EQ(CountCalls("PostNotification : request"), 0);
    SetBestScore(9000); // also more than two of the rivals have
    for (int i = 0; i < 2; ++i) {
        LeaderboardController::RequestFetchFriendsLeaderboard(0);
        RunFor(1);
    }
    EXPECT_EQ(CountCalls("PostNotification : request"), 1);
    EXPECT_EQ(Rows()[4], "我 9,000");
}

} // namespace
} // namespace Zephrun
