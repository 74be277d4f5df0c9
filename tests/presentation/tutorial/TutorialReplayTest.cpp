#include "platform/interface/Button.h"
#include "platform/objects/Scene.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerStateWriter.h"
#include "tests/EventFixtures.h"
#include "tests/RunTest.h"

namespace {

using namespace Zephrun;
using Phase = FTUEManager::Phase;

class TutorialReplay : public RunTest {
protected:
    void EndRun() {
        Runner().KillPlayer();
        WaitForResults();
    }
};

TEST_F(TutorialReplay, FromTheSettingsTheNextRunBeginsWithTheTutorial) {
    Start();
    TapAndWait("start"); // the splash
    TapAndWait("settings");
    Drag("giftCode", {0, 500});
    RunFor(0.5);
    Tap("replayTutorial");
    RunFor(0.5);
    EXPECT_TRUE(IsVisible("replayRequested"));
    EXPECT_FALSE(IsVisible("replayTutorial"));
    Photograph("build/replay_settings.png");
    BackAndWait();
    TapAndWait("settings");
    EXPECT_TRUE(IsVisible("replayRequested"));
    EXPECT_FALSE(IsVisible("replayTutorial"));
    BackAndWait();
    StartRun();
    EXPECT_TRUE(FTUEManager::GameplayTutorialInProgress());
}

TEST_F(TutorialReplay, FromThePauseThisRunGoesOnAndTheNextOneBeginsWithTheTutorial) {
    StartOn(PlainRoad);
    for (const bool isAsked : {false, true}) {
        TapAndWait("pause");
        Tap("showSettings");
        Photograph("build/replay_pause.png");
        if (!isAsked) Tap("replayTutorial");
        RunFor(0.5);
        EXPECT_TRUE(IsVisible("replayRequested"));
        EXPECT_FALSE(IsVisible("replayTutorial"));
        Photograph("build/replay_pause_requested.png");
        Tap("resume");
        RunFor(3);
    }
    EXPECT_FALSE(FTUEManager::GameplayTutorialInProgress());
    EndRun();
    StartRun();
    EXPECT_TRUE(FTUEManager::GameplayTutorialInProgress());
}

// An event's score counts, and the boss's own tutorial has to come first.
TEST_F(TutorialReplay, WaitsWhileThePlayerRunsForEvents) {
    Start();
    FTUEManager::ReplayTutorial();
    for (const auto& event : {MakeEventWith("boss", "vorbek"), MakeEvent()}) {
        StartEventRun(event);
        EXPECT_FALSE(FTUEManager::GameplayTutorialInProgress());
        EXPECT_FALSE(FTUEManager::LeftDisabled());
        EndRun();
    }
    StartRun();
    EXPECT_TRUE(FTUEManager::GameplayTutorialInProgress());
}

TEST_F(TutorialReplay, TheSettingsOfferItOnlyAfterBothTutorials) {
    const auto canReplay = [this](Phase active) {
        PlayerStateWriter writer("The test's tutorial");
        writer.PlayerState.SetActiveFTUEPhases(static_cast<int32_t>(active));
        writer.PlayerState.SetCompletedFTUEPhases(~static_cast<int32_t>(active));
        writer.Dispose();
        TapAndWait("settings");
        const Object* page = Scenes::FindObject("settings");
        const bool can = page->FindDescendant("replayTutorial")->Get<Button>()->interactable;
        BackAndWait();
        return can;
    };
    Start();
    TapAndWait("start");
    EXPECT_FALSE(canReplay(Phase::Tutorial_Gameplay));
    EXPECT_FALSE(canReplay(Phase::Tutorial_Junction));
    EXPECT_TRUE(canReplay(Phase::Tutorial_Boss));
}

} // namespace
