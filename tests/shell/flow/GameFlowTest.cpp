#include "shell/flow/GameFlow.h"

#include "core/events/PQEventDispatch.h"
#include "platform/device/Device.h"
#include "profile/PlayerStateManager.h"
#include "profile/PlayerStateWriter.h"
#include "tests/EventFixtures.h"
#include "tests/RunTest.h"
#include "track/supply/TrackResourcesManager.h"
#include "ui/dialogs/DialogGeneralInformationHelper.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/OverlaySystem.h"

namespace Zephrun {
namespace {

// Records what the flow reports to the handlers of "StartRunning".
class RunStartListener : public Component {
    REFLECTED
public:
    std::vector<std::pair<bool, bool>> InitingAndInProgress;

private:
    void Event_StartRunning() {
        const GameFlow& flow = *GameFlow::Instance();
        InitingAndInProgress.emplace_back(flow.RunIniting(), flow.RunInProgress());
    }
};
DESCRIBE(RunStartListener, Component, Event_StartRunning)

class GameFlowTest : public RunTest {
protected:
    using Overlay = OverlayPageIdentifier;

    static GameFlow& Flow() { return *GameFlow::Instance(); }
    static bool IsOpen(Overlay page) { return OverlaySystem::Instance()->IsOpen(page); }

    void OpenLandingPage() {
        SetRoad(PlainRoad);
        Start();
        Tap("start");
        WaitForPages();
    }
    void StartEventIn(const std::string& zones) {
        OpenLandingPage();
        Flow().GameStartSelected(RunType::Event, MakeEventWith("zones", zones));
        RunUntil(GameFlow::RunInProgress);
    }
};

TEST_F(GameFlowTest, TheStartButtonSwapsTheMenusForARunAndItsHud) {
    OpenLandingPage();
    auto& listener = Object::Make("listener").Add<RunStartListener>();
    PQEventDispatch::RegisterInterest(EventNames::StartRunning, &listener);
    Tap("start");
    EXPECT_TRUE(Flow().RunIniting());
    Tap("start"); // an impatient second tap

    RunUntil(GameFlow::RunInProgress, 2);
    EXPECT_FALSE(Flow().RunIniting());
    EXPECT_TRUE(MenuSystem::Instance()->Empty());
    EXPECT_FALSE(IsOpen(Overlay::ingameHUD));
    RunFor(2);
    EXPECT_EQ(listener.InitingAndInProgress, (std::vector{std::pair{true, false}}));
    EXPECT_TRUE(IsOpen(Overlay::ingameHUD));
    for (const Overlay page : {Overlay::game_swipe, Overlay::info, Overlay::menu_background})
        EXPECT_FALSE(IsOpen(page)) << EnumName(page);
}

TEST_F(GameFlowTest, APageThatWasRequestedTooEarlyDoesNotCoverTheRun) {
    Start();
    Tap("start");
    RunUntil([] { return MenuSystem::Instance()->CurrentPageID() == MenuPageIdentifier::landing; });
    MenuSystem::Instance()->MoveToPage(
        MenuPageIdentifier::ringstore); // waits, because the landing page is opening
    WaitForPages();
    Tap("start");
    RunUntil(GameFlow::RunInProgress);
    EXPECT_TRUE(MenuSystem::Instance()->Empty());
}

TEST_F(GameFlowTest, ADeathBanksTheRingsInOneTransactionThatSurvivesARestart) {
    SetSetting("gameServer.host", "none"); // an upload would take the transactions from the list
    StartOn(PlainRoad);
    Score().BankRingsAmount(37);
    const size_t before = PlayerStateManager::Instance()->PlayerStateDataTransactions().size();
    Runner().KillPlayer();
    WaitForResults();
    EXPECT_FALSE(Flow().RunInProgress());
    EXPECT_FALSE(Flow().HasQuitFromRun());

    const auto transactions = PlayerStateManager::Instance()->PlayerStateDataTransactions();
    ASSERT_EQ(transactions.size(), before + 1);
    EXPECT_EQ(transactions.back().m_transactionName, "End of Run");
    EXPECT_EQ(transactions.back().m_goldRingsDelta, 37);
    Restart();
    EXPECT_EQ(PlayerState::Instance()->Rings, 37);
}

TEST_F(GameFlowTest, TheResultsWaitForAnOpenDialog) {
    StartOn(PlainRoad);
    Runner().KillPlayer();
    RunUntil([] { return !GameFlow::RunInProgress(); });
    DialogGeneralInformationHelper::OpenDialogGeneralInformation({}, false);
    RunFor(2);
    EXPECT_TRUE(MenuSystem::Instance()->Empty());
    Tap("close");
    WaitForResults();
}

TEST_F(GameFlowTest, AfterAnEventsRunTheNoInternetDialogReturnsUntilItIsSkipped) {
    SetRoad(PlainRoad);
    Start();
    StartEventRun(MakeEvent());
    Device::SetReachability(Device::Network::None);
    Runner().KillPlayer();
    for (const char* answer : {"confirm", "confirm", "cancel"}) {
        RunUntil([] { return Shows("没有网络|这一局的成绩还没有上传"); });
        WaitForPages();
        EXPECT_FALSE(IsOpen(Overlay::menu_background)) << "the run stays until the results cover it";
        TapAndWait(answer);
    }
    WaitForResults();
    Device::SetReachability(Device::Network::Local);
}

TEST_F(GameFlowTest, AnEventRunsOnlyInThoseOfItsZonesThatExist) {
    StartEventIn(" Zone2 ,../zones/Zone1, Common,Zone1_tracks,, Zone 4");
    EXPECT_EQ(TrackResourcesManager::Instance()->CurrentZones(),
              (std::vector<std::string>{"Zone2", "Zone4"}));
    EXPECT_EQ(TakeErrors().size(), 3u);
}

TEST_F(GameFlowTest, AnEventWithoutAnExistingZoneRunsInTheNormalZones) {
    StartEventIn("Atlantis");
    EXPECT_EQ(TrackResourcesManager::Instance()->CurrentZones(), TrackResourcesManager::s_normalZones);
    EXPECT_EQ(TakeErrors(),
              std::vector<std::string>{R"(The event's zone "Atlantis" does not exist and is skipped)"});
}

TEST_F(GameFlowTest, ALongWaitIsLoggedOnce) {
    ReplaceData("scenes/pages/s_overlay_game_swipe.xml", R"(<page kind="Overlay" id="game_swipe"/>)");
    OpenLandingPage();
    std::vector<std::string> reports;
    const int listener = Console::AddListener([&](std::string_view text, std::string_view, Console::Kind) {
        if (text.starts_with("The run has not started")) reports.emplace_back(text);
    });
    Tap("start");
    RunFor(4.5);
    EXPECT_TRUE(reports.empty());
    RunFor(7);
    Flow().OnGameSwipeComplete();
    RunFor(8);
    Console::RemoveListener(listener);
    EXPECT_TRUE(Flow().RunInProgress());
    ASSERT_EQ(reports.size(), 1u);
    EXPECT_TRUE(reports[0].ends_with("to call TriggerLoading")) << reports[0];
}

} // namespace
} // namespace Zephrun
