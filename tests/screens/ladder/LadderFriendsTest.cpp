#include "screens/ladder/ProgressLadderFriendsListManager.h"

#include "platform/interface/Rectangle.h"
#include "platform/interface/Text.h"
#include "profile/PlayerStateWriter.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "screens/ladder/ProgressLadder.h"
#include "screens/ladder/ProgressLadderDisplayItem.h"
#include "screens/ladder/ProgressLadderFriendItem.h"
#include "server/ServerDispatch.h"
#include "tests/GameTest.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

#include <fstream>

namespace {

using namespace Zephrun;

class LadderFriends : public GameTest {
protected:
    void AddFriends(std::initializer_list<const char*> codes) {
        RunUntil([] { return ServerDispatch::IsServerOnline(); });
        for (const char* code : codes) {
            // Requests go out one at a time: each waits until adding is available again, and the
            // 0.5 s leave time for the answer.
            RunUntil([] { return ServerDispatch::IsAddFriendAvailable(); });
            ServerDispatch::Instance()->RequestAddCustomFriend(code);
            RunFor(0.5);
        }
    }
    void OpenLadder() {
        TapAndWait("start");
        MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::progressLadder);
        WaitForPages();
    }
    // The names with the numbers of their levels, from the bottom to the top.
    static std::string Markers() {
        const ProgressLadder& ladder = *Scenes::FindFirst<ProgressLadder>();
        // The map sorts the markers by height. Two at exactly the same height share an entry, and
        // their names are joined instead of one replacing the other.
        std::map<float, std::string> byHeight;
        for (auto* marker : Scenes::FindAll<ProgressLadderFriendItem>(Object::Include::Inactive)) {
            if (!marker->Owner().IsActive()) continue; // a template
            int32_t level = 0;
            const auto corners =
                ladder.GetDisplayItemForXP(marker->XP(), level)->RectTranform()->WorldCorners();
            const float y = marker->Owner().Position().y;
            // A marker has to stand between the lower and the upper edge of the level that its XP
            // belong to, give or take a thousandth for rounding.
            EXPECT_GE(y, corners[0].y - 1e-3f);
            EXPECT_LE(y, corners[1].y + 1e-3f);
            // GetDisplayItemForXP fills in a level that counts from 0, while the text counts from
            // 1: level 3 is written as 4.
            byHeight[y] +=
                marker->Owner().FindDescendant("name")->Get<Text>()->text + std::to_string(level + 1) + " ";
        }
        std::string all;
        for (const auto& [y, name] : byHeight) all += name;
        return all;
    }
    static int PlayerXp() {
        for (auto* marker : Scenes::FindAll<ProgressLadderFriendItem>())
            if (marker->IsPlayer()) return marker->XP();
        return -1;
    }
};

TEST_F(LadderFriends, StandBesideTheirLevelsFromTheFirstAnswerAndFromTheSave) {
    SetSetting("standInServer.content", "standins/server.xml");
    Start();
    AddFriends({"WREN2026", "KITE7788", "LAMP5150"});
    {
        PlayerStateWriter writer("A mission's XP");
        writer.PlayerState.SetXP(30);
        writer.Dispose();
    }
    OpenLadder();
    for (int answers = 0; answers < 2; ++answers) {
        ServerDispatch::Instance()->FetchFriendsLeaderboard();
        RunFor(0.2);
        EXPECT_EQ(Markers(), "我1 小雀4 风筝9 守灯人17 ");
    }
    RunFor(4);
    EXPECT_EQ(PlayerXp(), 30); // moves along when the ladder's animation ends
    Photograph("build/ladder_friends.png");
    TapAndWait("addFriend");
    EXPECT_TRUE(DialogSystem::Instance()->IsPageOpen(DialogPageIdentifier::player_code));

    Restart();
    OpenLadder();
    EXPECT_EQ(Markers(), "我1 小雀4 风筝9 守灯人17 ");
    ProgressLadderFriendsListManager::Instance()->DevPrintValues();
    const std::vector<std::string> log = TakeErrors();
    // Stops the test unless there is exactly one entry, since the next line reads log[0].
    ASSERT_EQ(log.size(), 1u);
    EXPECT_NE(log[0].find("Here's the leaderboard as loaded from the savegame:\n"), std::string::npos);
    BackAndWait();
    MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::progressLadder);
    WaitForPages();
    EXPECT_EQ(Markers(), "我1 小雀4 风筝9 守灯人17 ");
}

TEST_F(LadderFriends, FourWithTheHighestScoresShareALevel) {
    const std::string content = DataFolder() / "players.xml";
    // The stream is a temporary, so the file is closed at the end of this statement, before the
    // server reads it. All five are on the same level, and A has the lowest score but the highest
    // level value, 3.5. Its absence therefore shows that the four are picked by score. B to E then
    // stand in the order of their levels, 3.1 to 3.4.
    std::ofstream(content) << R"(<server>
        <player id="101" code="AAAA2222" name="A" score="100" level="3.5"/>
        <player id="102" code="BBBB2222" name="B" score="500" level="3.1"/>
        <player id="103" code="CCCC2222" name="C" score="400" level="3.2"/>
        <player id="104" code="DDDD2222" name="D" score="300" level="3.3"/>
        <player id="105" code="EEEE2222" name="E" score="200" level="3.4"/>
        </server>)";
    SetSetting("standInServer.content", content);
    Start();
    AddFriends({"AAAA2222", "BBBB2222", "CCCC2222", "DDDD2222", "EEEE2222"});
    OpenLadder();
    for (int answers = 0; answers < 2; ++answers) {
        ServerDispatch::Instance()->FetchFriendsLeaderboard();
        RunFor(0.2);
        EXPECT_EQ(Markers(), "我1 B4 C4 D4 E4 ");
    }
}

} // namespace
