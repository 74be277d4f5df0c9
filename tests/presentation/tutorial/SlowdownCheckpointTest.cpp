#include "content/placeables/Dashpad.h"
#include "content/scoring/Dashing.h"
#include "core/events/PQEventDispatch.h"
#include "platform/objects/Scene.h"
#include "platform/text/Format.h"
#include "presentation/camera/CameraStateMachine.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerStateWriter.h"
#include "shell/time/TimeScaler.h"
#include "tests/RunTest.h"
#include "tests/SoundLog.h"
#include "tests/TutorialPlayer.h"
#include "ui/loading/GuiPageLoader.h"
#include "ui/stacks/OverlaySystem.h"

namespace {

using namespace Zephrun;
using Lane = TrackPiece::Lane;

// The lessons and triggers of the tutorials, on a road of their own.
class TutorialTrack : public RunTest {
protected:
    static constexpr float Entrance = 20;

    // Starts a run with this object 20 into the road.
    void StartBefore(const std::string& object, const std::string& road = "") {
        const std::string attributes = " Distance=\"20\"/>";
        StartOn(
            R"(<segment name="A-1">)" + object + attributes + R"(</segment><segment name="A-2">)" + road +
            R"(</segment><segment name="A-3"/><segment name="A-4"/><segment name="A-5"/><segment name="A-6"/>)");
    }
    void RunPastEntrance() { RunTo(Entrance + 1); }
    static void Lock(bool left, bool right, bool jump, bool roll) {
        FTUEManager::SetLeftDisabled(left);
        FTUEManager::SetRightDisabled(right);
        FTUEManager::SetJumpDisabled(jump);
        FTUEManager::SetRollDisabled(roll);
    }
    // A digit for each lock: left, right, jump and roll.
    static std::string Locks() {
        std::string locks;
        for (const bool lock : {FTUEManager::LeftDisabled(), FTUEManager::RightDisabled(),
                                FTUEManager::JumpDisabled(), FTUEManager::RollDisabled()})
            locks += lock ? '1' : '0';
        return locks;
    }
    static bool IsOpen(OverlayPageIdentifier page) { return OverlaySystem::Instance()->IsOpen(page); }
};

TEST_F(TutorialTrack, TheGameStopsSmoothlyAfterTheDialogue) {
    StartBefore(
        R"(<use template="track/lesson" m_endOnSwipeLeft="true" m_DialogueBeforeSlowDownTime="0.5" m_slowDownTime="1")");
    Lock(true, false, true, false);
    SoundLog sounds;
    RunTo(Entrance);
    EXPECT_EQ(Locks(), "1010");
    RunFor(0.4);
    EXPECT_EQ(TimeScaler::Game(), 1);
    RunFor(0.6);
    EXPECT_NEAR(TimeScaler::Game(), 0.5f, 0.1f);
    EXPECT_EQ(Locks(), "0111");
    RunFor(0.6);
    EXPECT_EQ(TimeScaler::Game(), 0);
    EXPECT_EQ(sounds.Take("sounds/interface/"), SoundLog::Names{"lesson"});

    // The swipe itself changes the lane, although the game stood still.
    Swipe(Direction::Left);
    EXPECT_EQ(TimeScaler::Game(), 1);
    EXPECT_EQ(Locks(), "0010");
    RunFor(1);
    EXPECT_EQ(Runner().CurrentLane(), Lane::Left);
    EXPECT_FALSE(IsOpen(OverlayPageIdentifier::gesture_left));
}

TEST_F(TutorialTrack, ALaneChangeDuringTheDialogueCounts) {
    StartBefore(R"(<use template="track/lesson" m_endOnSwipeRight="true" m_DialogueBeforeSlowDownTime="1")");
    Lock(true, true, true, true);
    RunPastEntrance();
    Swipe(Direction::Right);
    RunFor(1.2);
    EXPECT_EQ(Runner().CurrentLane(), Lane::Right);
    EXPECT_EQ(TimeScaler::Game(), 1);
    EXPECT_FALSE(FTUEManager::RightDisabled());
}

TEST_F(TutorialTrack, AJumpFollowsOneFrameAfterTheSwipe) {
    StartBefore(R"(<use template="track/lesson" m_endOnSwipeUp="true")");
    Lock(false, false, true, false);
    RunUntil([] { return TimeScaler::Game() == 0; });
    RunFor(0.3);
    Swipe(Direction::Up);
    RunFor(0.1);
    EXPECT_TRUE(Runner().isInAir());
    EXPECT_EQ(GetStat(Stat::JumpedInTheAir_Run), 1);
    EXPECT_EQ(Locks(), "0010");
}

TEST_F(TutorialTrack, TheAskedMoveIsMadeWhateverThePlayerDidBefore) {
    const struct {
        const char* Lesson;
        float Distance; // before the lesson, where the player begins
        int Swipes;     // in the direction that the lesson will ask for
        bool (*IsMade)();
    } cases[] = {
        // Still on the way back to the middle.
        {R"(m_endOnSwipeLeft="true" m_SetToMiddleLane="true")", 4, 1,
         [] { return Runner().TrackRunner()->GetTargetLane() == Lane::Left; }},
        // Too many rolls.
        {R"(m_endOnSwipeDown="true")", 19, 4, [] { return Movement().IsRolling(); }},
        // In the air.
        {R"(m_endOnSwipeUp="true")", 4, 1,
         [] { return Runner().CurrentPosition().y > 1.2f * Movement().JumpHeight(); }},
    };
    std::string road;
    for (const auto& lesson : cases)
        road += Format(R"(<segment name="A-1"><use template="track/lesson" {0} Distance="20"/></segment>)",
                       lesson.Lesson);
    StartOn(road);
    Dashing::Instance()->FillDashMeter();
    constexpr Direction directions[] = {Direction::Left, Direction::Down, Direction::Up};
    for (std::size_t i = 0; i < std::size(cases); ++i) {
        RunTo(30 * static_cast<float>(i) + Entrance - cases[i].Distance);
        for (int swipe = 0; swipe < cases[i].Swipes; ++swipe) {
            if (swipe > 0) RunFor(0.3);
            Swipe(directions[i]);
        }
        RunUntil([] { return TutorialPlayer::AskedSwipe().has_value(); });
        for (int tap = 0; tap < 2; ++tap) Tap("score");
        Swipe(directions[i]);
        RunUntil(cases[i].IsMade, 0.5);
        EXPECT_FALSE(Dashing::IsDashing());
    }
}

TEST_F(TutorialTrack, ARollIsASlamInTheAir) {
    StartOn(R"(<segment name="A-1"><use template="track/lesson" m_endOnSwipeDown="true" m_slowDownTime="0.2"
               Distance="20"/></segment>)"); // one lesson after the other
    for (const bool isInAir : {false, true}) {
        if (isInAir) {
            RunTo(30 + Entrance - 3);
            Swipe(Direction::Up);
        }
        RunUntil([] { return TimeScaler::Game() == 0; });
        EXPECT_EQ(Runner().isInAir(), isInAir);
        Swipe(Direction::Down);
        RunUntil([] { return Movement().CurrentState() == State::Rolling || Movement().IsSlamming(); }, 0.2);
        EXPECT_EQ(Movement().IsSlamming(), isInAir);
        EXPECT_EQ(Locks(), "0000");
    }
}

TEST_F(TutorialTrack, LessonsAreSkippedInIgnoredLanesAndAfterTheirMove) {
    const struct {
        const char* Attributes;
        bool IsSkipped;
    } lessons[] = {
        {R"(m_endOnSwipeDown="true" m_ignoreIfActionPerformedThisRun="true")", false},
        {R"(m_endOnSwipeDown="true" m_ignoreIfActionPerformedThisRun="true")", true},
        {R"(m_endOnSwipeUp="true" m_ignoreIfActionPerformedThisRun="true")", false},
        {R"(m_endOnSwipeUp="true" m_ignoreIfActionPerformedThisRun="true")", true},
        {R"(m_endOnSwipeUp="true" m_ignoreLane2="true")", true},
        {R"(m_endOnSwipeLeft="true" m_ignoreIfActionPerformedThisRun="true")", false}, // into the left lane
        // Any lane change counts.
        {R"(m_endOnSwipeRight="true" m_ignoreIfActionPerformedThisRun="true")", true},
        {R"(m_endOnSwipeUp="true" m_ignoreLane1="true")", true},
        {R"(m_endOnSwipeUp="true" m_ignoreLane2="true" m_ignoreLane3="true")", false},
    };
    std::string road;
    for (const auto& lesson : lessons)
        road += Format(R"(<segment name="A-1"><use template="track/lesson" {0} Distance="20"/></segment>)",
                       lesson.Attributes);
    StartOn(road);
    for (std::size_t i = 0; i < std::size(lessons); ++i) {
        SCOPED_TRACE(i);
        Lock(true, true, true, true);
        RunTo(30 * static_cast<float>(i) + 22);
        EXPECT_EQ(TimeScaler::Game() == 1, lessons[i].IsSkipped);
        if (lessons[i].IsSkipped) {
            EXPECT_EQ(Locks(), "1111");
            continue;
        }
        RunUntil([] { return TutorialPlayer::AskedSwipe().has_value(); });
        Swipe(*TutorialPlayer::AskedSwipe());
    }
}

TEST_F(TutorialTrack, ADashLessonFillsTheMeterAndWaitsForTheDash) {
    StartBefore(R"(<use template="track/lesson" m_endOnDash="true" m_StepID="9.1" m_StepName="Dashed")");
    Lock(false, true, false, true);
    RunUntil([] { return TimeScaler::Game() == 0; });
    EXPECT_EQ(Locks(), "1111");
    RunUntil([] { return IsOpen(OverlayPageIdentifier::ftue_text_box); });
    Tap("score");
    RunFor(3); // however slowly the player taps
    Tap("score");
    RunUntil([] { return Dashing::IsDashing() && TimeScaler::Game() == 1; }, 1);
    EXPECT_EQ(Locks(), "0101");
    RunUntil([] { return !IsOpen(OverlayPageIdentifier::ftue_text_box); }, 1);
}

TEST_F(TutorialTrack, ADashLessonGivesUpWhenTheRunnerCannotDash) {
    StartBefore(R"(<use template="track/lesson" m_endOnDash="true" m_slowDownTime="0.02")");
    Lock(false, true, false, false);
    RunTo(Entrance - 5);
    Swipe(Direction::Up);
    RunTo(Entrance - 1);
    Movement().SlamIfPossible();
    RunTo(Entrance + 15); // the game does not stand still
    EXPECT_EQ(Dashing::Instance()->CurrentState(), Dashing::State::Charged);
    EXPECT_EQ(Locks(), "0100");
    RunFor(1);
    EXPECT_FALSE(IsOpen(OverlayPageIdentifier::ftue_text_box));
    EXPECT_EQ(TimeScaler::Game(), 1);
}

TEST_F(TutorialTrack, ALessonEndsWithItsSegment) {
    StartBefore(R"(<use template="track/lesson" m_endOnSwipeLeft="true" m_slowDownTime="60")");
    Lock(true, true, false, false);
    RunUntil([] { return TimeScaler::Game() < 1; });
    EXPECT_EQ(Locks(), "0111");
    RunUntil([] { return TimeScaler::Game() == 1; });
    EXPECT_EQ(Locks(), "1100");
    RunFor(1);
    EXPECT_FALSE(IsOpen(OverlayPageIdentifier::gesture_left));
}

// A dash hides the springs and dash pads of the road, and has its own camera.
TEST_F(TutorialTrack, ADashThatIsRefilledOrCancelledEndsLikeAnyOther) {
    StartBefore(R"(<use template="track/lesson" m_endOnSwipeUp="true" m_CancelDashOnEnter="true")",
                R"(<use template="track/dash_pad" m_lane="Left" Distance="20"/>)");
    const auto showsPads = [] {
        return std::ranges::any_of(Scenes::FindAll<Dashpad>(),
                                   [](const Dashpad* pad) { return pad->Owner().IsActiveInHierarchy(); });
    };
    for (const bool isRefilled : {true, false}) {
        RunTo(isRefilled ? 0 : Entrance - 10);
        EXPECT_TRUE(showsPads());
        Dashing::Instance()->RequestInstantDash();
        RunUntil([] { return Dashing::IsDashing(); });
        EXPECT_FALSE(showsPads());
        EXPECT_TRUE(CameraStateMachine::IsInState(CameraStates::Dashing));
        if (isRefilled)
            Dashing::Instance()->FillDashMeter();
        else
            RunTo(Entrance);
        EXPECT_FALSE(Dashing::IsDashing());
        EXPECT_TRUE(showsPads());
        RunFrame();
        EXPECT_TRUE(CameraStateMachine::IsInState(CameraStates::Following));
        EXPECT_EQ(Dashing::Instance()->GetChargeProgress(), isRefilled ? 1 : 0);
    }
}

TEST_F(TutorialTrack, MessagesFollowEachOtherAndCanBeRewoundOnce) {
    StartOn(PlainRoad);
    const auto showsDash = [&] {
        OverlaySystem::Instance()->ShowPage(OverlayPageIdentifier::ftue_text_box);
        RunFor(0.5);
        const bool isDash = IsVisible("dashText");
        OverlaySystem::Instance()->HidePage(OverlayPageIdentifier::ftue_text_box);
        RunFor(0.5);
        return isDash;
    };
    GuiPageLoader::LoadPermanently(OverlayPageIdentifier::ftue_text_box);
    RunFor(0.5);
    EXPECT_FALSE(showsDash());
    EXPECT_TRUE(showsDash());
    PQEventDispatch::GenerateEvent(EventNames::RewindTutorialMessage);
    PQEventDispatch::GenerateEvent(EventNames::RewindTutorialMessage);
    EXPECT_TRUE(showsDash());
    EXPECT_FALSE(showsDash());
    // The next run begins with the first message.
    PQEventDispatch::GenerateEvent(EventNames::StartRunning);
    EXPECT_FALSE(showsDash());
}

TEST_F(TutorialTrack, ShowsBrakkasPlayersTheSlam) {
    constexpr auto phase = static_cast<int32_t>(FTUEManager::Phase::Tutorial_Brakka);
    ReplaceData("scenes/pages/s_overlay_brakka_slam.xml", R"(<page kind="Overlay" id="brakka_slam"/>)");
    SetRoad(R"(<segment name="A-1"><use template="track/lesson" m_endOnSwipeDown="true" m_slowDownTime="0.1"
               Distance="20"/></segment><segment name="A-2">
               <use template="track/tutorial_trigger" m_page="gesture_taps" Distance="20"/></segment>)");
    Start();
    SetTeam(Courier::None, Courier::Brakka, Courier::None);
    SetRunSpeed(14);
    StartRun();
    PlayerStateWriter writer("Starting Brakka's tutorial");
    writer.PlayerState.SetCompletedFTUEPhases(~phase);
    writer.PlayerState.SetActiveFTUEPhases(phase);
    writer.Dispose();

    RunTo(Entrance - 3);
    Swipe(Direction::Up);
    RunUntil([] { return TimeScaler::Game() == 0; });
    Swipe(Direction::Down);
    RunUntil([] { return IsOpen(OverlayPageIdentifier::brakka_slam); }, 1);
    // The next overlay replaces the hint.
    RunUntil([] { return IsOpen(OverlayPageIdentifier::gesture_taps); });
    EXPECT_FALSE(IsOpen(OverlayPageIdentifier::brakka_slam));
}

TEST_F(TutorialTrack, ATriggerSetsTheLocksAndPutsTheRunnerInTheMiddle) {
    StartBefore(
        R"(<use template="track/tutorial_trigger" m_page="gesture_taps" m_RollDisabled="true" m_SetToMiddleLane="true")",
        R"(<use template="track/tutorial_trigger" m_page="gesture_taps" m_behaviour="ClosePage" Distance="20"/>)");
    Lock(false, true, true, false);
    RunTo(5);
    Swipe(Direction::Left);
    RunPastEntrance();
    EXPECT_EQ(Locks(), "0001");
    RunFor(0.8);
    EXPECT_EQ(Runner().CurrentLane(), Lane::Middle);
    EXPECT_TRUE(IsOpen(OverlayPageIdentifier::gesture_taps));
    RunTo(52);
    EXPECT_EQ(Locks(), "0000");
    EXPECT_FALSE(IsOpen(OverlayPageIdentifier::gesture_taps));
}

TEST_F(TutorialTrack, ATriggerRecordsItsStepUnlessItReportsItEachTime) {
    const std::string trigger =
        R"(<use template="track/tutorial_trigger" m_StepName="Passed" m_requiresFTUEToBeActive="false")";
    StartBefore(trigger + R"( m_StepID="9.1")",
                trigger + R"( m_StepID="9.2" m_OnlyTriggerOnce="false" Distance="5"/>)");
    RunTo(40);
    EXPECT_TRUE(FTUEManager::HasTelemetryEventBeenSent("9.1"));
    EXPECT_FALSE(FTUEManager::HasTelemetryEventBeenSent("9.2"));
}

// A roll ends with another collider, which touches the trigger's surroundings again.
TEST_F(TutorialTrack, ARunnerWhoRollsIntoALessonGetsItOnce) {
    StartBefore(R"(<use template="track/lesson" m_endOnSwipeLeft="true")");
    Lock(true, true, false, false);
    RunTo(Entrance - 9.2f);
    Swipe(Direction::Down);
    RunUntil([] { return TimeScaler::Game() == 0; });
    Swipe(Direction::Left);
    RunFor(1);
    EXPECT_EQ(TimeScaler::Game(), 1);
    EXPECT_EQ(Locks(), "0100");
}

} // namespace
