/*
 * Switches the toggles on the debug menu's tab "run" and checks the texts they show and their
 * effect on an actual run. A test sets its road first, then opens the tab, taps a toggle and
 * leaves for the run. OpenRunTab starts the game and so comes once at the beginning;
 * OpenRunTabInRun goes straight to the debug page while a run exists.
 */
#include "platform/objects/Time.h"
#include "runner/character/Character.h"
#include "runner/character/Team.h"
#include "tests/debug/DebugMenuTest.h"
#include "ui/stacks/MenuSystem.h"

namespace {

using namespace Zephrun;

class RunToggles : public DebugMenuTest {
protected:
    void OpenRunTab() {
        StartInDebugMenu();
        OpenTab("run");
    }
    void OpenRunTabInRun() {
        MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::debug);
        WaitForPages();
        OpenTab("run");
    }
    void LeaveForRun() {
        // Back from the debug page to the settings, then to the landing page, where a run can be
        // started.
        BackAndWait();
        BackAndWait();
        StartRun();
    }
    static Character& Runner() { return *Team::RunningCharacter(); }
};

TEST_F(RunToggles, ShowTheirState) {
    OpenRunTab();
    const std::pair<const char*, std::vector<const char*>> cases[] = {
        {"invincibility", {"Invincibility: OFF", "Invincibility: ON", "Invincibility: OFF"}},
        {"autoPlay",
         {"Auto Play Resetting Difficulty: OFF", "Auto Play Resetting Difficulty: ON",
          "Auto Play Resetting Difficulty: OFF"}},
        {"frameRate", {"FPS: Default", "FPS: 60fps", "FPS: 30fps", "FPS: 20fps", "FPS: Default"}},
        {"gyroscope", {"Gyro: Disabled", "Gyro: Disabled"}}, // the device has none
        {"tutorials", {"Reset Tutorials", "Reset Tutorials"}},
    };
    for (const auto& [button, texts] : cases) {
        for (const char* text : texts) {
            // The text is read before each press, so a list that ends with its first text covers
            // one full round of the toggle.
            EXPECT_EQ(TextOn(button), text);
            Press(button);
        }
    }
}

TEST_F(RunToggles, TheFrameRateStaysUntilItIsSwitchedBack) {
    OpenRunTab();
    const int normal = Time::TargetFrameRate();
    // Three steps lead from the default over 60 and 30 to 20; the fourth, at the end of the test,
    // returns to the default.
    for (int i = 0; i < 3; ++i) Tap("frameRate");
    EXPECT_EQ(Time::TargetFrameRate(), 20);
    LeaveForRun();
    EXPECT_EQ(Time::TargetFrameRate(), 20);
    OpenRunTabInRun();
    EXPECT_TRUE(Shows("FPS: 20fps|"));
    Tap("frameRate");
    EXPECT_EQ(Time::TargetFrameRate(), normal);
}

TEST_F(RunToggles, AnInvincibleRunnerSurvivesObstaclesAndGaps) {
    // The gap takes all three lanes and nothing steers the runner, so a runner who could die would
    // not get past it.
    SetRoad(R"(<segment name="A-1"><obstacle m_type="High" m_lane="Middle" Distance="15"/></segment>
               <segment name="Gap-01" Lanes="Gap, Gap, Gap"/>)");
    OpenRunTab();
    SetTeam(Courier::None, Courier::Wyndie, Courier::None); // she has parameters of her own
    Tap("invincibility");
    LeaveForRun();
    RunUntil([] { return Runner().CurrentPosition().z > 250; });
    EXPECT_FALSE(Runner().MainTrackMovementController().IsDeadState());
    OpenRunTabInRun();
    // Invincibility was switched on before the run, so the first tap here switches it off.
    for (const bool isOn : {false, true}) {
        Tap("invincibility");
        EXPECT_EQ(Runner().IsDebugInvincible(), isOn);
    }
}

TEST_F(RunToggles, AutoPlayChangesLanes) {
    SetRoad(R"(<segment name="Plain-01"/>)");
    OpenRunTab();
    Tap("autoPlay");
    LeaveForRun();
    const auto lane = Runner().CurrentLane();
    // The test itself never steers, so a change of lane has to come from auto play.
    RunUntil([&] { return Runner().CurrentLane() != lane; });
}

} // namespace
