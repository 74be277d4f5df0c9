#include "core/time/PQTime.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerStateWriter.h"
#include "profile/PlayerStats.h"
#include "profile/prizes/SpriteDropManager.h"
#include "screens/store/RingStore.h"
#include "screens/store/VipMode.h"
#include "store/tickets/TicketManager.h"
#include "store/vip/VipManager.h"
#include "tests/RunTest.h"
#include "ui/dialogs/WonVipDialog.h"
#include "ui/stacks/DialogSystem.h"

namespace Zephrun {
namespace {

using namespace std::chrono_literals;

class MembershipTest : public RunTest {
protected:
    MembershipTest() { SetSetting("publisher.payment", "yes"); }

    // Buys in the dialog "vip_main", which must be open, and leaves it open.
    void Buy() {
        Tap("buyMembership");
        RunUntil([] { return VipManager::IsVip(); });
        WaitForPages();
        while (DialogSystem::Instance()->CurrentPageID() != DialogPageIdentifier::vip_main)
            TapAndWait("close");
    }
    void WaitForTrustedTime(TimeSpan time) {
        const int64_t now = PQTime::GetUnixTimestampMilliseconds();
        PQTime::UpdateTimeFromTrustedSource(
            now + std::chrono::duration_cast<std::chrono::milliseconds>(time).count(), true);
        RunFrame();
    }
    static std::string Product() { return Scenes::FindFirst<VipMode>()->PurchaseProductName(); }
};

TEST_F(MembershipTest, TheDialogSellsWhatItPromises) {
    Start();
    TapAndWait("start");
    MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::sprite_drop, true);
    WaitForPages();
    Photograph("build/sprite_drop.png");
    TapAndWait("members");
    EXPECT_EQ(Product(), "VIPModePaidFirstTime");
    EXPECT_TRUE(Shows("7天")) << ScreenText();
    // Until the second attempt to log in is over and each digit of the countdown has been drawn.
    CountAllocations(6);
    const auto countAllocationsBetweenSeconds = [&] {
        const std::string texts = ScreenText();
        RunUntil([&] { return ScreenText() != texts; });
        return CountAllocations(0.4);
    };
    EXPECT_EQ(countAllocationsBetweenSeconds(), 0);
    Photograph("build/vip_offer.png");
    Buy();
    EXPECT_EQ(Product(), "VIPModePaid");
    EXPECT_TRUE(IsVisible("timeLeft") && !IsVisible("buyMembership"));
    RunFor(1);
    EXPECT_EQ(countAllocationsBetweenSeconds(), 0);
    Photograph("build/vip_member.png");
    EXPECT_EQ(VipManager::Instance()->GetRemainingVIPTimeInSeconds() / 3600, 7 * 24 - 1);
    EXPECT_EQ(PlayerState::Instance()->Tickets, 8 + 4);
    const TimeSpan sooner = SpriteDropManager::Instance()->VipTimeReduction();
    EXPECT_GT(sooner, TimeSpan());
    const TimeSpan drop = SpriteDropManager::Instance()->GetTimeUntilNextSpriteDrop();

    Restart();
    EXPECT_TRUE(VipManager::IsVip());
    WaitForTrustedTime(7 * 24h - 1min);
    EXPECT_TRUE(VipManager::IsVip());
    WaitForTrustedTime(2min);
    EXPECT_FALSE(VipManager::IsVip());
    EXPECT_EQ(TicketManager::Instance()->MaxPlayerTickets(), 8);
    EXPECT_GT(drop, TimeSpan());
}

TEST_F(MembershipTest, TheOpenDialogSellsItAgainWhenItEnds) {
    Start();
    PlayerStateWriter writer("Test");
    VipManager::PurchaseVipMode(1, writer);
    writer.Dispose();
    DialogSystem::Instance()->EnqueuePage(DialogPageIdentifier::vip_main);
    WaitForPages();
    EXPECT_TRUE(IsVisible("timeLeft") && !IsVisible("buyMembership"));
    WaitForTrustedTime(61min);
    EXPECT_TRUE(IsVisible("buyMembership") && !IsVisible("timeLeft")) << ScreenText();
}

TEST_F(MembershipTest, ShowsTheTimeThatIsLeftAndInTheStoreTheWholeDays) {
    Start();
    PlayerStateWriter writer("Test");
    VipManager::PurchaseVipMode(7 * 24, writer);
    writer.Dispose();
    const auto& page = Object::Make("page").Add<VipChecker>();
    const auto& shelf = Object::Make("shelf").Add<RingStoreBanner>();
    for (const auto& [passed, left, days] : {std::tuple(TimeSpan(1min), "剩余6天23小时", "6"),
                                             {24h, "剩余5天23小时", "5"},
                                             {4 * 24h, "剩余1天23小时", "1"},
                                             {47h, "剩余00:5", "0"}}) {
        WaitForTrustedTime(passed);
        EXPECT_TRUE(page.VipTime().starts_with(left)) << page.VipTime();
        EXPECT_EQ(shelf.VipTimeRemaining(), days) << page.VipTime();
    }
}

TEST_F(MembershipTest, ItGivesOneFreeReviveARunAndCanBeBoughtAtTheDeath) {
    SetReviveChoice(ReviveChoice::Leave);
    StartOn(R"(<segment name="A-1"><obstacle m_type="Block" m_lane="Middle" Distance="15"/></segment>
               <segment name="A-2"/>)");
    const auto waitForOffer = [&] {
        RunUntil([] { return IsVisible("cancelRevive"); });
        WaitForPages();
    };
    waitForOffer();
    RunFor(1);
    Photograph("build/revive_vip_offer.png");
    TapAndWait("Button_BuyVIP");
    Buy();
    TapAndWait("close");
    waitForOffer();
    EXPECT_FALSE(IsVisible("Button_BuyVIP") || IsVisible("Button_ringrevive"));
    EXPECT_FALSE(IsVisible("resume")) << "the revive continues the run, not the pause page";
    Tap("vipRevive");
    RunUntil([] { return Movement().CurrentState() == State::Running; });

    waitForOffer();
    EXPECT_TRUE(IsVisible("Button_ringrevive") && !IsVisible("vipRevive") && !IsVisible("Button_BuyVIP"));
}

TEST_F(MembershipTest, AReviveThatWasOfferedForFreeCostsNothingAfterItsEnd) {
    SetRoad(R"(<segment name="A-1"><obstacle m_type="Block" m_lane="Middle" Distance="15"/></segment>)");
    SetReviveChoice(ReviveChoice::Leave);
    Start();
    SetPremiumRings(10);
    PlayerStateWriter writer("Test");
    VipManager::PurchaseVipMode(24, writer);
    writer.Dispose();
    StartRun();
    RunUntil([] { return IsVisible("cancelRevive"); });
    WaitForTrustedTime(25h);
    Tap("vipRevive");
    RunFor(1);
    EXPECT_TRUE(IsVisible("Button_ringrevive") && !IsVisible("vipRevive"));
    EXPECT_EQ(PlayerState::Instance()->KorrinRings(), 10);
}

TEST_F(MembershipTest, IsOfferedOnceADayAfterSomeRuns) {
    Start();
    const auto comeToLandingPage = [&] {
        MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::splash, true);
        WaitForPages();
        TapAndWait("start");
        const bool isOffered = DialogSystem::Instance()->IsPageOpen(DialogPageIdentifier::vip_main);
        while (!DialogSystem::Instance()->Empty()) BackAndWait();
        return isOffered;
    };
    EXPECT_FALSE(comeToLandingPage());
    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::NumberOfRuns, 7);
    FTUEManager::CompletePhase(FTUEManager::Phase::FTUE_Events, true);
    for (int day = 0; day < 2; ++day) {
        int offers = 0;
        for (int visits = 0; visits < 7; ++visits) offers += comeToLandingPage();
        EXPECT_EQ(offers, 1);
        PassTime(24h);
    }
}

TEST_F(MembershipTest, AWonMembershipIsAnnounced) {
    Start();
    TapAndWait("start");
    for (const bool isExtension : {false, true}) {
        DialogSystem::Instance()->EnqueuePage(DialogPageIdentifier::won_VIP, {}, [&](GuiPage& page) {
            auto& dialog = *page.Owner().GetInSubtree<WonVipDialog>(Object::Include::Inactive);
            dialog.VipHours = 24;
            dialog.VipExtension = isExtension;
        });
        WaitForPages();
        EXPECT_TRUE(Shows(isExtension ? "延长24小时" : "获得24小时疾风会员")) << ScreenText();
        RunFor(1);
        Photograph("build/won_vip.png");
        TapAndWait("close");
    }
    EXPECT_TRUE(DialogSystem::Instance()->Empty());
}

} // namespace
} // namespace Zephrun
