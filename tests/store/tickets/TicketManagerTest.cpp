#include "store/tickets/TicketManager.h"

#include "profile/PlayerStateWriter.h"
#include "publisher/adverts/MarovoADRewardLogic.h"
#include "runner/character/Team.h"
#include "screens/landing/MenuHud.h"
#include "shell/flow/GameFlow.h"
#include "tests/GameTest.h"
#include "ui/stacks/DialogSystem.h"

namespace Zephrun {
namespace {

using namespace std::chrono_literals;

class TicketsTest : public GameTest {
protected:
    static int32_t Tickets() { return PlayerState::Instance()->Tickets; }
    static TicketManager& Manager() { return *TicketManager::Instance(); }
    void Wait(TimeSpan time) {
        PassTime(time);
        RunFrame();
    }
    void StartOnLandingPage() {
        Start();
        TapAndWait("start");
    }
    void OpenDialog() {
        Scenes::FindFirst<MenuHud>()->BuyTickets();
        WaitForPages();
    }
    static bool IsOn(DialogPageIdentifier page) { return DialogSystem::Instance()->CurrentPageID() == page; }
};

TEST_F(TicketsTest, RefillWithTimeAcrossRestartsButNotDuringARun) {
    Start();
    EXPECT_EQ(Tickets(), 1);
    Wait(1000s);
    EXPECT_EQ(Tickets(), 3);
    const auto next = std::chrono::round<std::chrono::seconds>(Manager().GetTimeUntilNextTicket());
    EXPECT_NEAR(static_cast<double>(next.count()), 3 * 420 - 1000, 5) << "the time already waited counts";
    PassTime(420s);
    Restart();
    EXPECT_EQ(Tickets(), 4);

    StartRun();
    Wait(24h);
    EXPECT_EQ(Tickets(), 4);
    Team::RunningCharacter()->KillPlayer();
    RunUntil([] { return !GameFlow::RunInProgress(); });
    RunFrame();
    EXPECT_EQ(Tickets(), 8);
}

TEST_F(TicketsTest, TheDialogSellsAllMissingTickets) {
    StartOnLandingPage();
    SetPremiumRings(20);
    Wait(800s);
    OpenDialog();
    EXPECT_TRUE(Shows("2/8|"));
    EXPECT_TRUE(IsVisible("refillText") && !IsVisible("buyText") && !IsVisible("buyOneText"));
    RunUntil([] { return IsVisible("advert"); });
    RunFor(1);
    Photograph("build/tickets.png");
    Tap("refill");
    WaitForPages();
    EXPECT_EQ(Tickets(), 8);
    EXPECT_EQ(PlayerState::Instance()->KorrinRings(), 20 - 6 * 2);
    EXPECT_TRUE(IsOn(DialogPageIdentifier::ticketsconfirm) && IsVisible("refilled"));
    RunFor(1);
    Photograph("build/tickets_refilled.png");
    TapAndWait("close");

    OpenDialog();
    EXPECT_TRUE(IsOn(DialogPageIdentifier::ticketsconfirm) && IsVisible("maximum"));
    RunFor(1);
    Photograph("build/tickets_full.png");
    TapAndWait("close");
    EXPECT_TRUE(DialogSystem::Instance()->Empty());
}

TEST_F(TicketsTest, AnAdvertGivesOneTicketADay) {
    StartOnLandingPage();
    const auto watch = [&](const char* answer) {
        OpenDialog();
        RunUntil([] { return IsVisible("advert"); });
        Tap("advert");
        RunFor(0.5);
        if (*answer) Tap(answer);
        RunFor(4);
    };
    watch("no"); // closes it early
    EXPECT_EQ(Tickets(), 1);
    watch("");
    EXPECT_EQ(Tickets(), 2);

    RunUntil([] { return MarovoADRewardLogic::Instance().IsADReady(); });
    OpenDialog();
    EXPECT_FALSE(IsVisible("advert"));
    TapAndWait("close");
    Wait(23h);
    EXPECT_FALSE(Manager().IsAllowedToWatchAdvert());
    Wait(61min);
    EXPECT_TRUE(Manager().IsAllowedToWatchAdvert());
}

TEST_F(TicketsTest, ALateAdvertMovesNoOtherButton) {
    StartOnLandingPage();
    for (int advert = 0; advert < 2; ++advert) {
        OpenDialog();
        Tap("advert");
        RunFor(0.5);
        TapAndWait("no");
    }
    OpenDialog();
    EXPECT_FALSE(IsVisible("advert")) << "the next one takes half a minute";
    const auto place = [](std::string_view name) {
        const std::vector<VisibleButton> buttons = VisibleButtons();
        return std::ranges::find(buttons, name, &VisibleButton::Name)->Center.y;
    };
    const std::pair before(place("refill"), place("membership"));
    RunUntil([] { return IsVisible("advert"); }, 40);
    RunFrame();
    EXPECT_NEAR(place("refill"), before.first, 1);
    EXPECT_NEAR(place("membership"), before.second, 1);
}

TEST_F(TicketsTest, TheDialogCountsDownAndReportsFullTickets) {
    StartOnLandingPage();
    OpenDialog();
    Wait(Manager().GetTimeUntilNextTicket() - 65s - 500ms);
    EXPECT_TRUE(Shows("\n1 : 05|")) << ScreenText();
    RunFor(2);
    const std::string before = ScreenText();
    RunUntil([&] { return ScreenText() != before; });
    EXPECT_EQ(CountAllocations(0.4), 0);
    Wait(1h);
    WaitForPages();
    EXPECT_TRUE(IsOn(DialogPageIdentifier::ticketsconfirm) && IsVisible("maximum"));
    TapAndWait("close");
    EXPECT_TRUE(DialogSystem::Instance()->Empty());
}

} // namespace
} // namespace Zephrun
