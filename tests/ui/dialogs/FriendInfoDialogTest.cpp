#include "ui/dialogs/FriendInfoDialog.h"

#include "core/events/PQEventDispatch.h"
#include "server/ServerDispatch.h"
#include "store/events/EventLeaderboard.h"
#include "tests/GameTest.h"
#include "ui/stacks/DialogSystem.h"

namespace Zephrun {
namespace {

class FriendInfo : public GameTest {};

// LeaderboardsPage tests a removal that succeeds.
TEST_F(FriendInfo, AFailedRemovalIsReportedAndKeepsTheFriend) {
    SetSetting("gameServer.host", "none");
    Start();
    constexpr int64_t friendId = 101;
    ServerDispatch::FriendsDispatch()->PopulateActiveInactiveFriendsList(
        {{.m_playerId = friendId, .m_type = ActiveFriend::AddedByCode}});
    const auto leaderboard = std::make_shared<EventLeaderboard>();
    leaderboard->UpdateScore(friendId, 8200, "小雀");

    for (const bool hasAnswer : {true, false}) {
        FriendInfoDialog::SetLeaderboardIndex(leaderboard, 0);
        DialogSystem::Instance()->ShowPage(DialogPageIdentifier::friend_info);
        WaitForPages();
        Tap("remove");
        Tap("confirmRemoval");
        if (hasAnswer) {
            PQEventDispatch::GenerateEvent(EventNames::RemoveCustomFriendResponse, CustomFriendResponse());
        } else {
            Back(); // the dialog stays until the wait is over
            RunFor(7.5);
            EXPECT_TRUE(DialogSystem::Instance()->IsPageOpen(DialogPageIdentifier::friend_info));
        }
        RunFor(1);
        WaitForPages();
        const std::string text = ScreenText();
        EXPECT_NE(text.find(hasAnswer ? "没有成功，请检查后再试一次。" : "网络"), text.npos) << text;
        TapAndWait("confirm");
        EXPECT_FALSE(DialogSystem::Instance()->IsPageOpen(DialogPageIdentifier::friend_info));
    }
    EXPECT_EQ(leaderboard->GetNumEntries(), 1);
}

TEST_F(FriendInfo, ShowsTheSamePlayerAfterTheLeaderboardHasChangedBehindAnotherDialog) {
    SetSetting("gameServer.host", "none");
    Start();
    const auto leaderboard = std::make_shared<EventLeaderboard>();
    leaderboard->UpdateScore(101, 8200, "小雀");
    FriendInfoDialog::SetLeaderboardIndex(leaderboard, 0);
    DialogSystem::Instance()->ShowPage(DialogPageIdentifier::friend_info);
    WaitForPages();
    DialogSystem::Instance()->ShowPage(DialogPageIdentifier::account_changed);
    WaitForPages();
    leaderboard->UpdateScore(102, 9000, "追风");
    leaderboard->Sort();
    Back();
    WaitForPages();
    EXPECT_TRUE(Shows("小雀|最高分|8,200")) << ScreenText();
}

TEST_F(FriendInfo, ShowsNobodyWithoutALeaderboard) {
    Start();
    FriendInfoDialog::SetLeaderboardIndex(nullptr, 0);
    DialogSystem::Instance()->ShowPage(DialogPageIdentifier::friend_info);
    WaitForPages();
    EXPECT_FALSE(IsVisible("remove"));
    TapAndWait("close");
    EXPECT_TRUE(DialogSystem::Instance()->Empty());
}

} // namespace
} // namespace Zephrun
