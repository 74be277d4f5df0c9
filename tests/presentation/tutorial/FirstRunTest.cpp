#include "content/scoring/Dashing.h"
#include "platform/input/Input.h"
#include "platform/objects/Time.h"
#include "platform/window/Screen.h"
#include "presentation/tutorial/FTUEManager.h"
#include "shell/flow/GameFlow.h"
#include "shell/flow/PauseSystem.h"
#include "shell/time/TimeScaler.h"
#include "tests/AllocationCount.h"
#include "tests/GuidedPlayer.h"
#include "tests/RunTest.h"
#include "tests/TutorialPlayer.h"
#include "ui/stacks/OverlaySystem.h"

#include <random>

namespace {

using namespace Zephrun;

class FirstRun : public RunTest {
protected:
    using Page = OverlayPageIdentifier;

    FirstRun() {
        PlayTutorial();
        Start();
        StartRun();
    }

    static bool IsTutorialOver() { return !FTUEManager::GameplayTutorialInProgress(); }
    static bool IsAsked() { return TutorialPlayer::AskedSwipe() || TutorialPlayer::IsAskedToDash(); }
    // Plays on until the game stands still for the next lesson.
    void PlayToStandstill() {
        RunUntil([] { return !IsAsked(); });
        m_player.PlayUntil([] { return IsAsked(); });
        RunUntil([] { return TimeScaler::Game() == 0; });
    }
    void MakeAskedMove() {
        m_player.PlayUntil([] { return !IsAsked(); });
    }
    static std::string OpenPrompts() {
        std::string open;
        for (const Page page :
             {Page::ftue_dash_bar, Page::ftue_text_box, Page::gesture_down, Page::gesture_left,
              Page::gesture_right, Page::gesture_success, Page::gesture_taps, Page::gesture_up}) {
            if (OverlaySystem::Instance()->IsOpen(page)) open += std::string(EnumName(page)) + " ";
        }
        return open;
    }
    static std::string Locks() {
        return std::string(FTUEManager::LeftDisabled() ? "left " : "") +
               (FTUEManager::RightDisabled() ? "right " : "") + (FTUEManager::JumpDisabled() ? "jump " : "") +
               (FTUEManager::RollDisabled() ? "roll " : "");
    }

    TutorialPlayer m_player{*this};
};

TEST_F(FirstRun, ThePromptsLeadThroughTheWholeTutorial) {
    const double start = Time::Real();
    m_player.Finish();
    const double seconds = Time::Real() - start;
    EXPECT_GT(seconds, 25);
    EXPECT_LT(seconds, 45);
    EXPECT_EQ(GetStat(Stat::ChangedLane_Run), 2);
    EXPECT_EQ(GetStat(Stat::JumpedInTheAir_Run), 1);
    EXPECT_EQ(GetStat(Stat::UsedRoll_Run), 1);
    EXPECT_EQ(GetStat(Stat::UsedDash_Run), 1);
    EXPECT_GT(Score().CurrentHeldRings(), 10);
    EXPECT_EQ(Locks(), "");

    // The normal run goes on, and the tutorial does not come back.
    RunFor(3);
    EXPECT_EQ(OpenPrompts(), "");
    EXPECT_FALSE(IsVisible("chainA")) << "the first mission was completed on the way";
    EXPECT_FALSE(Movement().IsDeadState());
    Tap("pause");
    WaitForPages();
    Tap("quit");
    WaitForResults();
    StartRun();
    EXPECT_TRUE(IsTutorialOver());
    EXPECT_EQ(Locks(), "");
}

TEST_F(FirstRun, WaitsForAPlayerWhoDoesNothingOrMakesTheWrongMoves) {
    using enum Direction;
    for (int lesson = 0; lesson < 5; ++lesson) {
        PlayToStandstill();
        const std::string prompts = OpenPrompts();
        EXPECT_FALSE(IsVisible("reasons")) << "for the tunnel, which comes much later";
        const int lane = static_cast<int>(Runner().CurrentLane().value());
        const float distance = Distance();
        RunFor(5);
        for (const Direction direction : {Left, Right, Up, Down}) {
            if (direction != TutorialPlayer::AskedSwipe()) Swipe(direction);
        }
        Tap("score"); // one tap is no dash
        RunFor(1);
        EXPECT_EQ(OpenPrompts(), prompts) << "lesson " << lesson;
        EXPECT_EQ(TimeScaler::Game(), 0) << prompts;
        EXPECT_EQ(static_cast<int>(Runner().CurrentLane().value()), lane) << prompts;
        EXPECT_NEAR(Distance(), distance, 0.01) << prompts;
        MakeAskedMove();
    }
    m_player.Finish();
}

// Each move leads back over the way of the last one.
TEST_F(FirstRun, AFingerThatStaysDownMakesEveryMoveAtOnce) {
    const glm::vec2 screen = Screen::Size();
    Input::Device().Press(0, screen / 2.0f);
    for (const glm::vec2 place : {glm::vec2(-0.3f, 0), {-0.05f, 0}, {-0.05f, 0.3f}, {-0.05f, 0.05f}}) {
        RunUntil([] { return TimeScaler::Game() == 0; });
        Input::Device().Move(0, screen / 2.0f + place * screen.x);
        RunFor(0.1);
        EXPECT_FALSE(IsAsked()) << OpenPrompts();
    }
    Input::Device().Lift(0);
}

TEST_F(FirstRun, EndsWellForAPlayerWhoSwipesWildlyOnASlowDevice) {
    SetFrameRate(15);
    std::mt19937 random(3);
    const double end = Time::Real() + 200;
    while (!IsTutorialOver()) {
        ASSERT_LT(Time::Real(), end) << "stuck with " << OpenPrompts() << "and the locks " << Locks();
        ASSERT_FALSE(Movement().IsDeadState()) << Whereabouts();
        const unsigned move = random() % 6;
        if (move < 4) Swipe(static_cast<Direction>(move));
        for (int tap = 0; move == 4 && tap < 2; ++tap) Tap("score");
        RunFor(0.05 * static_cast<double>(random() % 10));
    }
    EXPECT_EQ(Locks(), "");
}

TEST_F(FirstRun, EachLessonSurvivesAPauseAndEndsWithTheRun) {
    for (int lesson = 0; lesson < 5; ++lesson) {
        for (int passed = 0; passed < lesson; ++passed) {
            PlayToStandstill();
            MakeAskedMove();
        }
        PlayToStandstill();
        const std::string prompts = OpenPrompts();

        Tap("pause");
        WaitForPages();
        Tap("resume");
        RunUntil([] { return !PauseSystem::IsGamePaused(); });
        SetHidden(true);
        RunFrame();
        SetHidden(false);
        RunFrame();
        WaitForPages();
        Tap("resume");
        RunUntil([] { return !PauseSystem::IsGamePaused(); });
        EXPECT_EQ(OpenPrompts(), prompts);
        EXPECT_EQ(TimeScaler::Game(), 0) << prompts;

        Tap("pause");
        WaitForPages();
        Tap("quit");
        WaitForResults();
        EXPECT_EQ(OpenPrompts(), "") << "after " << prompts;
        EXPECT_EQ(Locks(), "") << prompts;
        EXPECT_EQ(TimeScaler::Game(), 1) << prompts;
        StartRun();
        EXPECT_EQ(Locks(), "left right jump roll ") << prompts;
        ASSERT_FALSE(IsTutorialOver());
    }
}

TEST_F(FirstRun, CanBeRepeatedAfterTheGameWasClosedUntilTheLessonsAreFinished) {
    const auto hideAndKill = [&] {
        SetHidden(true);
        RunFrame();
        RestartAfterKill();
        RunFor(1);
    };
    PlayToStandstill();
    Restart();
    StartRun();
    EXPECT_EQ(Locks(), "left right jump roll ");
    PlayToStandstill();
    hideAndKill();
    StartRun();
    EXPECT_FALSE(IsTutorialOver());
    m_player.Finish();
    hideAndKill();
    EXPECT_TRUE(IsTutorialOver());
    GuidedPlayer(*this).PlayTo(FTUEManager::Phase::FTUE_Start);
}

TEST_F(FirstRun, AnEarlyDashNeedsNoLesson) {
    m_player.PlayUntil([] { return Dashing::Instance()->CurrentState() == Dashing::State::Charged; });
    ASSERT_FALSE(IsAsked());
    EXPECT_FALSE(IsVisible("dashText"));
    for (int tap = 0; tap < 2; ++tap) Tap("score");
    RunUntil([] { return Dashing::IsDashing(); }, 1);
    RunUntil([] { return IsTutorialOver() || IsAsked(); });
    EXPECT_TRUE(IsTutorialOver());
    EXPECT_EQ(Locks(), "");
}

TEST_F(FirstRun, RepeatsTheDashLessonIfTheRunnerCouldNotDash) {
    m_player.PlayUntil([] { return TutorialPlayer::IsAskedToDash(); });
    FTUEManager::SetJumpDisabled(false);
    FTUEManager::SetRollDisabled(false);
    Movement().JumpIfPossible();
    // Time is almost still, so the slam lasts until it stops.
    RunUntil([] { return TimeScaler::Game() < 0.28f; });
    Movement().SlamIfPossible();
    RunUntil([] { return TimeScaler::Game() == 1; });
    EXPECT_EQ(Locks(), "");
    RunUntil([] { return !TutorialPlayer::IsAskedToDash(); });
    EXPECT_FALSE(Dashing::IsDashing());

    RunUntil([] { return TimeScaler::Game() == 0; });
    EXPECT_TRUE(IsVisible("dashText"));
    m_player.Finish();
    EXPECT_EQ(GetStat(Stat::UsedDash_Run), 1);
}

TEST_F(FirstRun, QuietFramesAllocateNothing) {
    for (int lesson = 0; lesson < 5; ++lesson) {
        PlayToStandstill();
        RunFor(2); // the prompt has appeared, and its animation has run once
        const AllocationCount allocations;
        RunFor(1);
        EXPECT_EQ(allocations.SinceStart(), 0) << OpenPrompts();
        MakeAskedMove();
    }
}

} // namespace
