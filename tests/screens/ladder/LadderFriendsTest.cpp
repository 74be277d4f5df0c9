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
#include "ui/stacks/MenuSystem.h"

namespace {

using namespace Zephrun;

class LadderFriends : public GameTest {
protected:
    void OpenLadder() {
        TapAndWait("start");
        MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::progressLadder);
        WaitForPages();
    }
    // The names with the numbers of their levels, from the bottom to the top.
    static std::string Markers() {
        const ProgressLadder& ladder = *Scenes::FindFirst<ProgressLadder>();
        std::map<float, std::string> byHeight;
        for (auto* marker : Scenes::FindAll<ProgressLadderFriendItem>(Object::Include::Inactive)) {
            if (!marker->Owner().IsActive()) continue; // a template
            int32_t level = 0;
            const auto corners =
                ladder.GetDisplayItemForXP(marker->XP(), level)->RectTranform()->WorldCorners();
            const float y = marker->Owner().Position().y;
            EXPECT_GE(y, corners[0].y - 1e-3f);
            EXPECT_LE(y, corners[1].y + 1e-3f);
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
    RunUntil([] { return ServerDispatch::IsServerOnline(); });
    for (const char* code : {"WREN2026", "KITE7788", "LAMP5150"}) {
        RunUntil([] { return ServerDispatch::IsAddFriendAvailable(); });
        ServerDispatch::Instance()->RequestAddCustomFriend(code);
        RunFor(0.5);
    }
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

    Restart();
    OpenLadder();
    EXPECT_EQ(Markers(), "我1 小雀4 风筝9 守灯人17 ");
    BackAndWait();
    MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::progressLadder);
    WaitForPages();
    EXPECT_EQ(Markers(), "我1 小雀4 风筝9 守灯人17 ");
}

} // namespace
