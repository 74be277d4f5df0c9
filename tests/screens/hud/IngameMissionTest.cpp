/*
 * Checks when the mission panels come and go during a run, what hides them early and when the
 * friends' scores follow. Each test starts a run on PlainRoad, waits for panels and then compares
 * Visible() after fixed steps of time, which add up from the moment the wait ended. After
 * WorkOnBothChains, two mission panels come in place of the single chain panel.
 */
#include "screens/hud/IngameMission.h"

#include "platform/objects/Random.h"
#include "platform/objects/Scene.h"
#include "profile/PlayerStateWriter.h"
#include "profile/missions/MissionManager.h"
#include "shell/flow/PauseSystem.h"
#include "tests/RunTest.h"
#include "ui/stacks/OverlaySystem.h"

namespace {

using namespace Zephrun;
using Overlay = OverlayPageIdentifier;

class MissionPanels : public RunTest {
protected:
    static void WorkOnBothChains() {
        PlayerStateWriter writer("Skipping the tutorial missions");
        MissionManager::Instance()->SetFTUEMission(-1, writer);
        writer.Dispose();
        MissionManager::Instance()->UpdateIndicies(3);
    }
    static IngameMission& Panels() { return *Scenes::FindFirst<IngameMission>(); }
    static std::string Visible() {
        std::string names;
        // The names come out in this fixed order, whichever panel arrived first, and each is
        // followed by a space, as in "chainA korrinPanel ".
        for (const char* name : {"chainA", "chainB", "missionA", "missionB", "korrinPanel"}) {
            if (IsVisible(name)) names += std::string(name) + " ";
        }
        return names;
    }
    void WaitForPanels() {
        RunUntil([] { return !Visible().empty(); }, 10);
    }
    static bool HasFriendScore() { return OverlaySystem::Instance()->IsOpen(Overlay::ingame_friend_score); }
};

TEST_F(MissionPanels, ASingleMissionIsShownOnceTheSwipeLegendIsGone) {
    StartOn(PlainRoad);
    WaitForPanels();
    EXPECT_FALSE(IsVisible("swipeLegend"));
    RunFor(0.6);
    EXPECT_EQ(Visible(), "chainA ");
    RunFor(0.9);
    EXPECT_EQ(Visible(), "chainA korrinPanel ");
    RunFor(2);
    EXPECT_EQ(Visible(), "");
    EXPECT_FALSE(HasFriendScore());
    RunFor(1);
    EXPECT_TRUE(HasFriendScore());
}

TEST_F(MissionPanels, TheNoticeOfAFreeReviveHidesThePanelsBehindIt) {
    StartOn(PlainRoad);
    RunUntil([] { return IsVisible("korrinPanel"); }, 10);
    OverlaySystem::Instance()->ShowPage(Overlay::ingame_freerevive);
    RunFor(0.5);
    EXPECT_EQ(Visible(), "");
}

TEST_F(MissionPanels, APromptForASwipeHidesThem) {
    StartOn(PlainRoad);
    WaitForPanels();
    OverlaySystem::Instance()->ShowPage(Overlay::gesture_up);
    RunFor(0.5);
    EXPECT_EQ(Visible(), "");
}

TEST_F(MissionPanels, TwoMissionsArriveInRandomOrderAndLeaveTogether) {
    StartOn(PlainRoad);
    WaitForPanels();
    WorkOnBothChains();
    for (const auto& [random, first] : {std::pair(0.4f, "missionA "), {0.6f, "missionB "}}) {
        // The queued number decides which mission arrives first: 0.4 gives missionA, 0.6 gives
        // missionB. The checks after 0.4 s and 0.8 s prove it; the one after 1.4 s has both and
        // would pass either way.
        Random::Queue({random});
        Panels().HideMissions();
        Panels().ShowMissions();
        RunFor(0.4);
        EXPECT_EQ(Visible(), first);
        RunFor(0.4);
        EXPECT_EQ(Visible(), std::string(first) + "korrinPanel ");
        RunFor(0.6);
        EXPECT_EQ(Visible(), "missionA missionB korrinPanel ");
        RunFor(2);
        EXPECT_EQ(Visible(), "");
    }
}

TEST_F(MissionPanels, NothingArrivesOrOpensAfterTheRunHasEnded) {
    StartOn(PlainRoad);
    WaitForPanels();
    WorkOnBothChains();
    Panels().ShowMissions();
    // One mission panel is in by now and the others are due within the next second, so the quit
    // falls in the middle of the arrivals.
    RunFor(0.4);
    PauseSystem::Instance()->RequestQuit();
    RunFor(1.5);
    EXPECT_EQ(Visible(), "");
    WaitForResults();

    // A pause delays the panels as long as the legend. Later runs have a shorter intro.
    StartRun();
    RunFor(1);
    PauseSystem::Instance()->RequestPause(true);
    RunFor(4);
    PauseSystem::Instance()->RequestUnpause();
    RunFor(1); // the pause page, which also shows the missions, closes
    WaitForPanels();
    EXPECT_FALSE(IsVisible("swipeLegend"));

    // Closing counts even while the friends' scores are about to open.
    RunFor(3.6);
    EXPECT_EQ(Visible(), "");
    Panels().Close();
    RunFor(2);
    EXPECT_FALSE(HasFriendScore());
}

} // namespace
