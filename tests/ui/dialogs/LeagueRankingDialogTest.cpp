#include "ui/dialogs/LeagueRankingDialog.h"

#include "screens/inbox/InboxBanner.h"
#include "server/records/InboxRecords.h"
#include "tests/GameTest.h"
#include "ui/stacks/DialogSystem.h"

namespace {

using namespace Zephrun;

TEST_F(GameTest, AMessageAboutTheLeagueOpensItsOwnDialog) {
    Start();
    TapAndWait("start");
    InboxManager::InboxItem message;
    message.MessageType = MessageItem::EventRank;
    message.SetupPromotionMessage("名次：2", 3);
    auto& banner = Object::Make("banner").Add<InboxBanner>();
    banner.Setup(message);
    banner.ShowMessage();
    WaitForPages();
    EXPECT_NE(ScreenText().find("名次：2"), std::string::npos);
    TapAndWait("close");
    EXPECT_TRUE(DialogSystem::Instance()->Empty());
}

} // namespace
