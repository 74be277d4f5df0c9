#include "ui/dialogs/ReviveDialog.h"

#include "platform/interface/Text.h"
#include "profile/PlayerState.h"
#include "profile/PlayerStateManager.h"
#include "profile/PlayerStateWriter.h"
#include "profile/missions/Mission.h"
#include "publisher/adverts/MarovoADRewardLogic.h"
#include "publisher/payments/MarovoSDKPay.h"
#include "shell/flow/GameFlow.h"
#include "shell/flow/PauseSystem.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "store/Store.h"
#include "store/vip/VipManager.h"
#include "tests/EventFixtures.h"
#include "tests/RunTest.h"
#include "ui/dialogs/DialogGeneralInformationHelper.h"
#include "ui/loading/GuiPageRegistry.h"
#include "ui/stacks/DialogSystem.h"

namespace {

using namespace Zephrun;

class ReviveDialogTest : public RunTest {
protected:
    ReviveDialogTest() { SetReviveChoice(ReviveChoice::Leave); }

    // Starts a run that soon ends in a crash, again and again.
    void StartOnCrashes(int premiumRings, Courier runner = Courier::Velko) {
        SetRoad(R"(<segment name="A-1"><obstacle m_type="Block" m_lane="Middle" Distance="15"/></segment>
                   <segment name="A-2"/>)");
        Start();
        SetPremiumRings(premiumRings);
        SetTeam(Courier::None, runner, Courier::None);
        SetRunSpeed(14);
        StartRun();
    }
    void WaitForOffer(std::source_location caller = std::source_location::current()) {
        RunUntil([] { return IsVisible("cancelRevive"); }, 30, caller);
        RunFor(0.3);
    }
    void WaitForRun(std::source_location caller = std::source_location::current()) {
        RunUntil([] { return Movement().CurrentState() == State::Running; }, 6, caller);
    }
    static ReviveDialog& Page() {
        return *GuiPageRegistry::Instance()->GetGuiPageIfLoaded<ReviveDialog>(DialogPageIdentifier::revive);
    }
    static int32_t Balance() { return PlayerState::Instance()->KorrinRings(); }
    static std::string Price() { return Page().Owner().FindDescendant("price")->Get<platform::Text>()->text; }
};

TEST_F(ReviveDialogTest, EachReviveOfARunCostsMoreAndIsChargedOnce) {
    StartOnCrashes(7);
    for (const auto& [price, balance] : {std::pair("2", 5), {"4", 1}}) {
        WaitForOffer();
        EXPECT_EQ(Price(), price);
        Tap("Button_ringrevive");
        Page().Revive(false);
        Page().DontRevive();
        WaitForRun();
        EXPECT_EQ(Balance(), balance);
        EXPECT_TRUE(DialogSystem::Instance()->Empty() && IsVisible("pause"));
        const float distance = Distance();
        RunFor(0.5);
        EXPECT_GT(Distance(), distance + 2);
    }
    EXPECT_EQ(GetStat(Stat::PaidRevive_Run), 2);

    WaitForOffer();
    EXPECT_EQ(Price(), "8");
    Tap("Button_ringrevive");
    WaitForPages();
    EXPECT_EQ(DialogSystem::Instance()->CurrentPageID(), DialogPageIdentifier::currency_shortfall);
    Tap("cancel");
    WaitForOffer();
    EXPECT_EQ(Balance(), 1);
    Tap("cancelRevive");
    WaitForResults();
    EXPECT_TRUE(DialogSystem::Instance()->Empty());
    EXPECT_EQ(GetStat(Stat::Deaths_Run), 3);
}

TEST_F(ReviveDialogTest, TheBackKeyGivesUpOnlyOnceTheWayOutIsShown) {
    StartOnCrashes(0);
    RunUntil([] { return DialogSystem::Instance()->IsOpen(); });
    Back();
    Back();
    RunFor(0.3);
    EXPECT_TRUE(GameFlow::RunInProgress());
    WaitForOffer();
    Back();
    EXPECT_FALSE(GameFlow::RunInProgress());
    Back();
    WaitForResults();
}

TEST_F(ReviveDialogTest, TheGameCanBeSuspendedBeforeAndAfterTheChoice) {
    StartOnCrashes(2);
    const auto suspend = [&] {
        SetHidden(true);
        RunFor(0.5);
        SetHidden(false);
        RunFor(0.5);
    };
    WaitForOffer();
    suspend();
    EXPECT_FALSE(PauseSystem::IsGamePaused());
    Tap("Button_ringrevive");
    RunUntil([] { return DialogSystem::Instance()->Empty(); });
    suspend(); // during the countdown, which must start again
    WaitForPages();
    Tap("resume");
    WaitForRun();
    EXPECT_EQ(Balance(), 0);
    EXPECT_TRUE(DialogSystem::Instance()->Empty());
}

TEST_F(ReviveDialogTest, ADialogThatCoversTheOfferDoesNotOutliveTheRun) {
    StartOnCrashes(2);
    WaitForOffer();
    DialogSystem::Instance()->ShowPage(DialogPageIdentifier::general_information);
    WaitForPages();
    EXPECT_FALSE(IsVisible("cancelRevive"));
    DialogSystem::Instance()->CloseCurrentPage();
    WaitForOffer();
    Tap("cancelRevive");
    DialogSystem::Instance()->ShowPage(DialogPageIdentifier::general_information);
    WaitForPages();
    DialogSystem::Instance()->CloseCurrentPage();
    WaitForResults();
    EXPECT_TRUE(DialogSystem::Instance()->Empty());
}

TEST_F(ReviveDialogTest, AnAdvertGivesOneFreeRevive) {
    StartOnCrashes(4);
    WaitForOffer();
    Tap("Button_freerevive");
    RunFor(0.5);
    Tap("no"); // closes the advert early
    WaitForOffer();
    RunUntil([&] { return IsVisible("Button_freerevive"); }); // the next advert
    Tap("Button_freerevive");
    WaitForRun();
    EXPECT_TRUE(DialogSystem::Instance()->Empty());
    EXPECT_EQ(GetStat(Stat::FreeVideoRevive_Run), 1);

    WaitForOffer();
    RunUntil([] { return MarovoADRewardLogic::Instance().IsADReady(); });
    EXPECT_FALSE(IsVisible("Button_freerevive") || IsVisible("Button_waiting"));
    EXPECT_EQ(Price(), "2") << "the advert must not raise the price";
    Tap("Button_ringrevive");
    WaitForRun();
    EXPECT_EQ(Balance(), 2);
    EXPECT_EQ(GetStat(Stat::UsedRevive_Run), 2);
}

TEST_F(ReviveDialogTest, APaidReviveAndFenlosOwnLeaveTheAdvertOnOffer) {
    StartOnCrashes(6, Courier::Fenlo);
    WaitForOffer();
    EXPECT_EQ(GetStat(Stat::FreeCharacterAbilityRevive_Run), 1);
    EXPECT_EQ(Price(), "2");
    Tap("Button_ringrevive");
    WaitForRun();
    WaitForOffer();
    Tap("Button_freerevive");
    WaitForRun();
    WaitForOffer();
    EXPECT_EQ(Price(), "4");
    EXPECT_EQ(GetStat(Stat::UsedRevive_Run), 3);
}

TEST_F(ReviveDialogTest, TheButtonsStayInTheirPlacesWhileOffersComeAndGo) {
    StartOnCrashes(7);
    std::map<std::string, glm::vec2> places;
    const auto comparePlaces = [&](std::source_location caller = std::source_location::current()) {
        for (const auto& [name, center] : VisibleButtons())
            EXPECT_LT(glm::distance(places.try_emplace(name, center).first->second, center), 1)
                << name << " in line " << caller.line();
    };
    WaitForOffer();
    EXPECT_TRUE(IsVisible("Button_freerevive") && IsVisible("Button_BuyVIP"));
    comparePlaces();
    for (int advert = 0; advert < 2; ++advert) {
        Tap("Button_freerevive");
        RunFor(0.5);
        Tap("no"); // closes it early
        WaitForOffer();
    }
    EXPECT_TRUE(IsVisible("Button_waiting"));
    comparePlaces();
    RunFor(6);
    EXPECT_TRUE(IsVisible("Button_waiting"));
    RunUntil([] { return IsVisible("Button_freerevive"); }, 40);
    comparePlaces();
    Tap("Button_ringrevive");
    WaitForRun();

    {
        PlayerStateWriter writer("Test");
        VipManager::PurchaseVipMode(24, writer);
    }
    WaitForOffer();
    EXPECT_TRUE(IsVisible("vipRevive"));
    comparePlaces();
    Tap("vipRevive");
    WaitForRun();
    WaitForOffer();
    EXPECT_FALSE(IsVisible("Button_BuyVIP"));
    EXPECT_TRUE(IsVisible("Button_freerevive")) << "the player has paid, but not yet watched an advert";
    places.erase("Button_freerevive"); // it stands where the membership was sold
    comparePlaces();
}

TEST_F(ReviveDialogTest, ALateAdvertRewardMakesThePurchaseOfRingsNeedless) {
    StartOnCrashes(1);
    WaitForOffer();
    Tap("Button_freerevive");
    RunFor(0.5);
    Tap("no");
    WaitForOffer();
    Tap("Button_ringrevive");
    WaitForPages();
    MarovoADRewardLogic::Instance().OnAdFinshResult(true, "reward_1");
    RunFor(0.5);
    Tap("cancel");
    WaitForRun();
    EXPECT_TRUE(DialogSystem::Instance()->Empty());
}

TEST_F(ReviveDialogTest, APaidReviveWaitsOnThePausePageAndAFailedPaymentOffersItAgain) {
    StartOnCrashes(1);
    for (const char* answer : {"fail", "yes"}) {
        SetSetting("publisher.payment", answer);
        WaitForOffer();
        Tap("Button_ringrevive");
        WaitForPages();
        Tap("buyWithMoney");
        const float distance = Distance();
        RunFor(4);
        BackAndWait();
        RunFor(4);
        EXPECT_EQ(Distance(), distance);
        const bool isPaid = answer == std::string("yes");
        EXPECT_EQ(MenuSystem::Instance()->CurrentPageID() == MenuPageIdentifier::pause, isPaid) << answer;
    }
    EXPECT_EQ(Balance(), 1 + 30 - 2);
    Back();
    WaitForRun();
    EXPECT_FALSE(PauseSystem::IsGamePaused());
}

TEST_F(ReviveDialogTest, AMessageAtAnyMomentAfterARevivePausesTheRun) {
    StartOnCrashes(6);
    for (const double wait : {0.0, 1.0}) {
        SCOPED_TRACE(wait);
        WaitForOffer();
        Tap("Button_ringrevive");
        RunFor(wait);
        DialogGeneralInformationHelper::ShowMessage(LanguageStringIdentifier::SAVE_FAILED_TITLE,
                                                    LanguageStringIdentifier::SAVE_FAILED_INFO,
                                                    /*enqueue*/ false);
        const float distance = Distance();
        RunFor(4);
        BackAndWait();
        RunFor(3);
        EXPECT_EQ(Distance(), distance);
        EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::pause);
        Back();
        WaitForRun();
        EXPECT_FALSE(PauseSystem::IsGamePaused());
    }
}

TEST_F(ReviveDialogTest, TheLastPaidReviveHasAPriceEvenAfterAnAdvertRevive) {
    EditData("scenes/s_game.xml", " m_videoReviveAlwaysAppears=\"true\"", "");
    StartOnCrashes(16);
    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::FreeVideoRevive, 1);
    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::PaidRevive, Runner().MaxNumRevives() - 1);
    WaitForOffer();
    EXPECT_EQ(Price(), "16");
    Tap("Button_ringrevive");
    WaitForRun();
    EXPECT_EQ(Balance(), 0);
    WaitForResults(); // no offer is left
}

TEST_F(ReviveDialogTest, RoundsTheProgressOfAnEvent) {
    SetRoad(R"(<segment name="A-1"><obstacle m_type="Block" m_lane="Middle" Distance="15"/></segment>)");
    Start();
    const auto event =
        MakeEvent([](EventDef& data) { data.m_progressRewards.emplace_back().m_threshold = 1000; });
    event->SetProgress(596);
    StartEventRun(event);
    WaitForOffer();
    EXPECT_EQ(Page().ProgressPercentString, "60%");
}

TEST_F(ReviveDialogTest, MotivatesWithTheProgressOfAGlobalEvent) {
    SetRoad(R"(<segment name="A-1"><obstacle m_type="Block" m_lane="Middle" Distance="15"/></segment>)");
    Start();
    const auto event = MakeEvent([](EventDef& data) {
        data.m_type = EventDef::Global;
        data.m_progressRewards.emplace_back().m_threshold = 1000;
    });
    event->SetGlobalProgress(600, 0);
    StartEventRun(event);
    WaitForOffer();
    EXPECT_EQ(Page().ProgressPercentString, "60%");
    EXPECT_EQ(Page().Heading, PQLanguage::GetText(LanguageStringIdentifier::MESSAGE_REVIVE_MOTIVATION_2));
}

TEST_F(ReviveDialogTest, ShowsTheMissionThatMotivatesMost) {
    const auto make = [](int progress, bool isInOneRun) -> Mission& {
        auto& mission = platform::Object::Make("mission").Add<Mission>();
        mission.m_NumericalTarget = 100;
        mission.m_progress = progress;
        mission.m_InOneRun = isInOneRun;
        mission.m_Complete = progress == 100;
        return mission;
    };
    struct Case {
        Mission& A;
        Mission& B;
        Mission* Chosen;
    };
    Mission &none = make(0, false), &half = make(60, false), &halfInOneRun = make(60, true),
            &more = make(70, false), &most = make(90, false), &done = make(100, true);
    const auto& dialog = platform::Object::Make("dialog").Add<ReviveDialog>();
    for (const auto& [a, b, chosen] : {Case{half, halfInOneRun, &halfInOneRun},
                                       {halfInOneRun, more, &halfInOneRun},
                                       {most, more, &most},
                                       {halfInOneRun, most, &most},
                                       {more, half, &more},
                                       {none, none, &none},
                                       {done, none, &none},
                                       {none, done, &none},
                                       {done, done, nullptr}})
        EXPECT_EQ(dialog.ChooseMission(&a, &b), chosen)
            << a.m_progress << (a.m_InOneRun ? "! " : " ") << b.m_progress << (b.m_InOneRun ? "!" : "");
    EXPECT_EQ(dialog.ChooseMission(&half, nullptr), &half);
    EXPECT_EQ(dialog.ChooseMission(nullptr, &half), &half);
}

} // namespace
