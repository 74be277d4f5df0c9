#include "platform/objects/Scene.h"
#include "profile/PlayerStateWriter.h"
#include "profile/daily/DailyLoginBonusManager.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "screens/daily/DailyLoginBonusEvents.h"
#include "tests/GameTest.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

namespace {

using namespace Zephrun;

class DailyLoginBonusPageTest : public GameTest {
protected:
    DailyLoginBonusPageTest() { OfferDailyBonus(); }

    void TrustTheClock() {
        PQTime::UpdateTimeFromTrustedSource(Time::UtcNow().ToUnixMilliseconds(), true);
        RunFrame();
    }
    // Opens the landing page on a day when this day of the calendar, counted from 0, is due.
    void OpenLandingPage(int32_t day) {
        PlayerStateWriter writer("Last claim");
        writer.PlayerState.SetLastClaimDetails(day, {});
        writer.Dispose();
        TrustTheClock();
        TapAndWait("start");
    }
    static bool IsOpen() {
        return DialogSystem::Instance()->CurrentPageID() == DialogPageIdentifier::daily_login_bonus;
    }
    static int CountVisible(std::string_view element) {
        int count = 0;
        for (const DailyLoginBonusEvents* day : Scenes::FindAll<DailyLoginBonusEvents>())
            count += day->Owner().FindChild(element)->IsActiveInHierarchy();
        return count;
    }
    static std::size_t PrizesInInbox() { return PlayerState::Instance()->LocalInboxItems.size(); }
};

TEST_F(DailyLoginBonusPageTest, TheLandingPageOffersTheBonusAndOneTapClaimsIt) {
    Start();
    OpenLandingPage(3);
    ASSERT_TRUE(IsOpen());
    EXPECT_TRUE(ScreenText().ends_with(
        "|第1天|200|金环|第2天|1|白银礼盒|第3天|600|金环|第4天|3|珂琳环|第5天|1|灯灵礼盒|"
        "第6天|1,500|金环|第7天|2|黄金礼盒|领取|"))
        << ScreenText();
    // The days before today are ticked off, and today's has a golden frame.
    EXPECT_EQ(CountVisible("claimed"), 3);
    EXPECT_EQ(CountVisible("today"), 1);
    Tap("claimAndClose");
    Tap("claimAndClose");
    WaitForPages();
    EXPECT_FALSE(IsOpen());
    EXPECT_EQ(PrizesInInbox(), 1u);
    EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::landing);
}

TEST_F(DailyLoginBonusPageTest, ALevelUpComesFirst) {
    Start();
    PlayerStateWriter("XP").PlayerState.SetXP(ProgressLadderManager::GetXpForLevel(0));
    OpenLandingPage(0);
    EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::progressLadder);
    EXPECT_FALSE(DialogSystem::Instance()->IsPageOpen(DialogPageIdentifier::daily_login_bonus));
}

TEST_F(DailyLoginBonusPageTest, OpensOnceAfterTheOtherDialogs) {
    Start();
    DailyLoginBonusManager::WarnAboutUntrustedTime();
    WaitForPages();
    TrustTheClock();
    for (int visit = 0; visit < 2; ++visit)
        EXPECT_TRUE(DailyLoginBonusManager::Instance()->TryShowDailyLoginBonusScreen());
    WaitForPages();
    EXPECT_EQ(DialogSystem::Instance()->CurrentPageID(), DialogPageIdentifier::general_information);
    DialogSystem::Instance()->CloseCurrentPage();
    WaitForPages();
    EXPECT_TRUE(IsOpen());
    BackAndWait();
    EXPECT_TRUE(DialogSystem::Instance()->Empty());
}

TEST_F(DailyLoginBonusPageTest, TheBackKeyClaimsToo) {
    Start();
    OpenLandingPage(0);
    BackAndWait();
    EXPECT_FALSE(IsOpen());
    EXPECT_EQ(PrizesInInbox(), 1u);
}

} // namespace
