#include "presentation/tutorial/FTUEManager.h"

#include "core/events/PQEventDispatch.h"
#include "core/save/PQPropertyList.h"
#include "platform/files/Files.h"
#include "presentation/tutorial/FTUEActionTelemetryEvent.h"
#include "profile/PlayerStateManager.h"
#include "profile/PlayerStateWriter.h"
#include "profile/characters/CharacterUnLocks.h"
#include "server/ServerDispatch.h"
#include "shell/flow/GameFlow.h"
#include "shell/time/TimeScaler.h"
#include "tests/RunTest.h"
#include "tests/platform/EngineTest.h"
#include "tests/track/AuthoredObject.h"
#include "ui/stacks/OverlaySystem.h"

namespace Zephrun {
namespace {

using enum FTUEManager::Phase;
using Phase = FTUEManager::Phase;

// Records the events that make the pages follow the tutorial.
class PhaseListener : public Component {
    REFLECTED
public:
    std::string Take() { return std::exchange(m_heard, {}); }

protected:
    void OnCreate() override {
        Component::OnCreate();
        PQEventDispatch::RegisterInterest(EventNames::OnPhaseStart, this);
        PQEventDispatch::RegisterInterest(EventNames::OnPhaseComplete, this);
    }

private:
    void Event_OnPhaseStart() { m_heard += "start "; }
    void Event_OnPhaseComplete() { m_heard += "complete "; }

    std::string m_heard;
};
DESCRIBE(PhaseListener, Component, Event_OnPhaseStart, Event_OnPhaseComplete)

// The real game. The tests outside of a run stay on the first page, which has no part of the tutorial.
class TutorialPhases : public RunTest {
protected:
    static const PlayerState& Profile() { return *PlayerState::Instance(); }
    static bool IsStoredActive(Phase phases) {
        return BitFlags32(Profile().ActiveFTUEPhases).IsSet(Bits(phases));
    }
    static bool IsStoredComplete(Phase phases) {
        return BitFlags32(Profile().CompletedFTUEPhases).IsSet(Bits(phases));
    }
    static int32_t Bits(Phase phases) { return static_cast<int32_t>(phases); }
    static void SetPhases(Phase active, Phase completed) {
        PlayerStateWriter writer("Test");
        writer.PlayerState.SetActiveFTUEPhases(Bits(active));
        writer.PlayerState.SetCompletedFTUEPhases(Bits(completed));
        writer.Dispose();
    }
    static std::vector<std::string> Transactions() {
        std::vector<std::string> names;
        for (const auto& transaction : PlayerStateManager::Instance()->PlayerStateDataTransactions())
            names.push_back(transaction.m_transactionName);
        return names;
    }
    static std::string Inbox() {
        std::string prizes;
        for (const InboxManager::InboxItem& item : Profile().LocalInboxItems) prizes += item.ProductId + " ";
        return prizes;
    }
    void WorkOffline() { SetSetting("gameServer.host", "none"); }
};

// --- Activating and completing phases ---

TEST_F(TutorialPhases, LeadANewPlayerFromOneToTheNext) {
    PlayTutorial();
    Start();
    EXPECT_EQ(Profile().CompletedFTUEPhases, 0);
    EXPECT_EQ(Profile().KorrinRings(), 5);
    EXPECT_EQ(Profile().Rings, 0);
    EXPECT_TRUE(FTUEManager::GameplayTutorialInProgress());

    auto& listener = Object::Make("listener").Add<PhaseListener>();
    FTUEManager::CompletePhase(FTUE_Character_Purchase, false);
    EXPECT_EQ(listener.Take(), "") << "it is not active yet";

    const Phase order[] = {FTUE_Start,
                           FTUE_Inbox_First_Prize,
                           FTUE_Character_Purchase,
                           FTUE_Run_With_Second_Character,
                           FTUE_Sprite_Get_First_Drop,
                           FTUE_Sprite_Equip_First_sprite,
                           FTUE_Run_With_Sprite};
    for (const Phase phase : order) {
        SCOPED_TRACE(EnumName(phase));
        EXPECT_EQ(Profile().ActiveFTUEPhases & FTUEManager::MenuPhases, Bits(phase)) << "one at a time";
        EXPECT_TRUE(FTUEManager::IsFTUEActive());
        FTUEManager::CompletePhase(phase, false);
        EXPECT_TRUE(IsStoredComplete(phase));
        EXPECT_EQ(listener.Take(), phase == FTUE_Run_With_Sprite ? "complete " : "complete start ");
        // The player must be able to buy the second character.
        EXPECT_EQ(Profile().KorrinRings(), phase == FTUE_Start ? 5 : 30);
    }
    EXPECT_FALSE(FTUEManager::IsFTUEActive());

    FTUEManager::CompletePhase(FTUE_TurboCharger, true);
    EXPECT_TRUE(IsStoredComplete(FTUE_TurboCharger)) << "forced, although it was never active";
    FTUEManager::StartTurboChargerFTUE();
    EXPECT_FALSE(IsStoredActive(FTUE_TurboCharger)) << "a phase starts only once";
}

TEST_F(TutorialPhases, DoNotReturnOnceTheyAreComplete) {
    Start();
    SetPhases(FTUE_Start, FTUE_Inbox_First_Prize);
    FTUEManager::CompletePhase(FTUE_Start, false);
    EXPECT_EQ(Profile().ActiveFTUEPhases, 0);

    PlayerStateWriter writer("Test");
    EXPECT_FALSE(FTUEManager::ActivatePhase(writer, FTUE_Start));
    EXPECT_TRUE(FTUEManager::ActivatePhase(writer, FTUE_Events));
    FTUEManager::ActivatePhases(Bits(FTUE_Start | FTUE_Character_Purchase), writer);
    writer.Dispose();
    EXPECT_TRUE(IsStoredActive(FTUE_Start | FTUE_Character_Purchase | FTUE_Events)) << "unless asked to";
    EXPECT_EQ(Profile().KorrinRings(), 30);
}

TEST_F(TutorialPhases, ExplainTheInboxOnlyWhereTheWordsCoverNothing) {
    Start();
    SetPhases(FTUE_Inbox_First_Prize, FTUE_Start);
    const std::string words = "|信箱里有你的奖励，快去领取！|";
    TapAndWait("start");
    RunFor(1);
    EXPECT_TRUE(Shows(words)) << ScreenText();
    TapAndWait("settings");
    RunFor(1);
    EXPECT_FALSE(Shows(words)) << "they would cover the tabs";
    EXPECT_TRUE(IsVisible("tutorialTarget"));
}

TEST_F(TutorialPhases, ThatNeedTheServerAreHiddenButKeptWhileItIsOffline) {
    WorkOffline();
    Start();
    SetPhases(FTUE_Events, FTUE_Start);
    EXPECT_FALSE(FTUEManager::IsPhaseActive(FTUE_Events));
    FTUEManager::CompletePhase(FTUE_Events, false);
    EXPECT_FALSE(IsStoredComplete(FTUE_Events));
    FTUEManager::StartTurboChargerFTUE();
    EXPECT_TRUE(FTUEManager::IsPhaseActive(FTUE_TurboCharger));
    EXPECT_TRUE(IsStoredActive(FTUE_Events | FTUE_TurboCharger));
}

// --- Runs ---

TEST_F(TutorialPhases, CompletedDuringARunAreStoredWhenItEnds) {
    SetRoad(PlainRoad);
    Start();
    SetPhases(Tutorial_Grapplex | Tutorial_Boss, FTUE_Start);
    StartRun();
    ASSERT_TRUE(ServerDispatch::IsServerOnline());
    const size_t before = Transactions().size();
    EXPECT_TRUE(FTUEManager::ShowGrapplexTutorial());
    FTUEManager::CompleteGrapplexTutorial();
    FTUEManager::CompleteCrocanTutorial(); // not active
    EXPECT_FALSE(FTUEManager::ShowGrapplexTutorial() || FTUEManager::IsPhaseActive(Tutorial_Grapplex));
    EXPECT_TRUE(FTUEManager::IsPhaseComplete(Tutorial_Grapplex));
    EXPECT_FALSE(IsStoredComplete(Tutorial_Grapplex));
    EXPECT_EQ(Transactions().size(), before);

    FTUEManager::SetJumpDisabled(true);
    TimeScaler::SetGame(0.2f);
    Runner().KillPlayer();
    EXPECT_EQ(Transactions().size(), before + 1);
    EXPECT_EQ(Transactions().back(), "End of Run");
    EXPECT_EQ(Profile().ActiveFTUEPhases, Bits(Tutorial_Boss));
    EXPECT_EQ(Profile().CompletedFTUEPhases, Bits(FTUE_Start | Tutorial_Grapplex));
    EXPECT_FALSE(FTUEManager::JumpDisabled());
    EXPECT_EQ(TimeScaler::Game(), 1);
}

TEST_F(TutorialPhases, AReplayThatIsAskedForDuringARunWaitsForTheNextOne) {
    const auto startRun = [] { PQEventDispatch::GenerateEvent(EventNames::StartRunning); };
    SetRoad(PlainRoad);
    Start();
    StartRun();
    FTUEManager::ReplayTutorial();
    EXPECT_FALSE(FTUEManager::GameplayTutorialInProgress()) << "it would make the runner safe";
    FTUEManager::TutorialCompletedThisRun(); // as after each swap
    Runner().KillPlayer();
    WaitForResults();
    EXPECT_TRUE(FTUEManager::GetIsReplayingTutorial() && FTUEManager::GameplayTutorialInProgress());

    startRun();
    EXPECT_TRUE(FTUEManager::LeftDisabled() && FTUEManager::RightDisabled() && FTUEManager::JumpDisabled() &&
                FTUEManager::RollDisabled());
    PlayerStateWriter writer("End of Run");
    PQEventDispatch::GenerateEvent(EventNames::EndRunning, writer, "Cancelled");
    writer.Dispose();
    EXPECT_FALSE(FTUEManager::GameplayTutorialInProgress()) << "a player who quits does not want it again";
    startRun();
    EXPECT_FALSE(FTUEManager::LeftDisabled());
}

// --- The first prize ---

TEST_F(TutorialPhases, TheFirstPrizeIsAlwaysInTheInbox) {
    PlayTutorial();
    WorkOffline();
    Start();
    RunFrame();
    EXPECT_EQ(Inbox(), "");
    FTUEManager::CompletePhase(FTUE_Start, false);
    RunFrame();
    EXPECT_EQ(Inbox(), "KorrinRing XP ");
    const size_t transactions = Transactions().size();
    RunFor(0.5);
    EXPECT_EQ(Transactions().size(), transactions);
}

TEST_F(TutorialPhases, AFirstMissionWithoutPrizesIsNotPaidInEveryFrame) {
    std::string missions = *Files::ReadText((GameHost::FindData() / "scenes/s_missions.xml").string());
    const size_t first = missions.find("<Reward", missions.find("name=\"FirstRun\""));
    missions.erase(first, missions.find("</use>", first) - first);
    ReplaceData("scenes/s_missions.xml", missions);
    PlayTutorial();
    WorkOffline();
    Start();
    FTUEManager::CompletePhase(FTUE_Start, false);
    const size_t transactions = Transactions().size();
    RunFor(0.5);
    EXPECT_EQ(Transactions().size(), transactions);
}

// --- Reset and skip ---

TEST_F(TutorialPhases, CanBeResetAndSkipped) {
    PlayTutorial();
    Start();
    const int32_t first = Profile().ActiveFTUEPhases;
    FTUEManager::SetLeftDisabled(true);
    FTUEManager::SkipFTUETutorials();
    EXPECT_EQ(Profile().CompletedFTUEPhases, -1);
    EXPECT_EQ(Profile().FTUEMission, -1);
    EXPECT_FALSE(FTUEManager::IsFTUEActive() || FTUEManager::GameplayTutorialInProgress() ||
                 FTUEManager::ShowJunctionTutorial() || FTUEManager::LeftDisabled());

    SetFullTeam();
    FTUEManager::ResetFTUETutorials();
    Restart();
    EXPECT_EQ(Profile().ActiveFTUEPhases, first);
    EXPECT_EQ(Profile().CompletedFTUEPhases, 0);
    EXPECT_EQ(Profile().FTUEMission, 0);
    EXPECT_EQ(Profile().GetCharacterSlot(0), Courier::None);
    EXPECT_EQ(Profile().GetCharacterSlot(1), Courier::Velko);
    EXPECT_FALSE(CharacterUnLocks::GetIsUnlocked(Courier::Brakka));
}

// --- Telemetry ---

TEST_F(TutorialPhases, TheFirstRunsDeathIsReportedOncePerProfile) {
    const auto wasSent = [] { return FTUEManager::HasTelemetryEventBeenSent("2.010.000"); };
    const auto countInProfile = [] {
        return std::ranges::count(Profile().FTUEActionsTriggered, std::string("2.010.000"));
    };
    StartOn(R"(<segment name="A-1"><obstacle m_type="High" m_lane="Middle" Distance="20"/></segment>)");
    RunUntil(wasSent);
    EXPECT_TRUE(Movement().IsDeadState());
    EXPECT_EQ(countInProfile(), 0) << "it waits for the next transaction";
    WaitForResults();
    EXPECT_EQ(countInProfile(), 1);
    Restart();
    EXPECT_TRUE(wasSent());
}

class TutorialTelemetry : public EngineTest {
protected:
    static bool WasSent(std::string_view step) { return FTUEManager::HasTelemetryEventBeenSent(step); }

    FTUEManager& m_manager = Object::Make("tutorial").Add<FTUEManager>();
};

TEST_F(TutorialTelemetry, StepsThatAreNotInTheProfileYetAreSaved) {
    for (const char* step : {"a", "b", "a", "c"}) FTUEManager::LogFTUITelemetryEvent(step);
    PQPropertyList saved;
    PQEventDispatch::GenerateEvent(EventNames::OnPropertyStoreSave, saved);
    EXPECT_EQ(saved.AsInt("FTUEEventListCount"), 3);
    EXPECT_EQ(saved.AsString("FTUEEvent0") + saved.AsString("FTUEEvent1") + saved.AsString("FTUEEvent2"),
              "abc");

    m_manager.ClearPendingTelemetryEvents();
    EXPECT_FALSE(WasSent("a"));
    saved.AddProperty("FTUEEventListCount", 2'000'000'000); // a damaged file
    PQEventDispatch::GenerateEvent(EventNames::OnPropertyStoreLoad, saved);
    EXPECT_TRUE(WasSent("a") && WasSent("b") && WasSent("c") && !WasSent(""));

    PQPropertyList empty;
    PQEventDispatch::GenerateEvent(EventNames::OnPropertyStoreLoad, empty);
    EXPECT_FALSE(WasSent("a"));
}

TEST_F(TutorialTelemetry, AStepIsSentOnlyWhenItIsDue) {
    const std::pair<std::string_view, bool> cases[] = {
        {"m_StepID='x' m_StepName='X' m_requiresFTUEToBeActive='false'", true},
        {"m_StepID='x' m_StepName='X' m_PhasesToSendOn='FTUE_Start'", false}, // there is no profile
        {"m_StepID='x' m_requiresFTUEToBeActive='false'", false},
        {"m_StepName='X' m_requiresFTUEToBeActive='false'", false},
        {"m_StepID='x' m_StepName='X' m_requiresFTUEToBeActive='false' m_OnlyTriggerOnce='false'", false},
    };
    for (const auto& [settings, isRecorded] : cases) {
        Object& object = InstantiateXml(Format("<object><FTUEActionTelemetryEvent {0}/></object>", settings));
        auto& step = *object.Get<FTUEActionTelemetryEvent>();
        object.SetActive(false);
        step.TriggerFTUEActionTelemetryEvent();
        EXPECT_FALSE(WasSent("x")) << settings;
        object.SetActive(true);
        step.TriggerFTUEActionTelemetryEvent();
        EXPECT_EQ(WasSent("x"), isRecorded) << settings;
        m_manager.ClearPendingTelemetryEvents();
    }
}

TEST_F(TutorialPhases, ALaterLessonDoesNotAskForTheOverlaysOfTheFirstOne) {
    using enum OverlayPageIdentifier;
    Start();
    SetPhases(Tutorial_Brakka, Tutorial_Gameplay);
    EXPECT_TRUE(OverlaySystem::ShouldLoadInGame(brakka_slam, nullptr));
    EXPECT_FALSE(OverlaySystem::ShouldLoadInGame(gesture_down, nullptr));
    SetPhases(Tutorial_Gameplay, {});
    EXPECT_TRUE(OverlaySystem::ShouldLoadInGame(gesture_down, nullptr));
}

} // namespace
} // namespace Zephrun
