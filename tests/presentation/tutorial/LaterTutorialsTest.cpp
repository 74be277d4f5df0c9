#include "content/placeables/PowerUpManager.h"
#include "content/scoring/Dashing.h"
#include "platform/input/Input.h"
#include "platform/interface/Canvas.h"
#include "platform/interface/CanvasGroup.h"
#include "platform/interface/Rectangle.h"
#include "platform/interface/Text.h"
#include "platform/objects/Scene.h"
#include "platform/window/Screen.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerStateWriter.h"
#include "shell/time/TimeScaler.h"
#include "tests/EventFixtures.h"
#include "tests/SwapTest.h"
#include "track/builder/TracksManager.h"
#include "ui/binding/PropertyReference.h"
#include "ui/loading/GuiPageRegistry.h"
#include "ui/stacks/OverlaySystem.h"

namespace {

using namespace Zephrun;
using Phase = FTUEManager::Phase;
using Overlay = OverlayPageIdentifier;

constexpr std::pair<Overlay, TouchDriver::Direction> Prompts[] = {
    {Overlay::gesture_left, TouchDriver::Direction::Left},
    {Overlay::gesture_right, TouchDriver::Direction::Right},
    {Overlay::gesture_up, TouchDriver::Direction::Up},
    {Overlay::gesture_down, TouchDriver::Direction::Down}};

constexpr Overlay Hints[] = {Overlay::brakka_slam,    Overlay::umbrik_ftue_01, Overlay::umbrik_ftue_02,
                             Overlay::umbrik_ftue_03, Overlay::vorbek_ftue_01, Overlay::vorbek_ftue_02,
                             Overlay::vorbek_ftue_03, Overlay::vorbek_ftue_04, Overlay::ftue_grapplex};

// Plays the tutorials that come after a player's first run.
class LaterTutorials : public SwapTest {
protected:
    LaterTutorials() { SetFrameRate(30); }

    // All other phases count as complete.
    static void MakeDue(Phase phase) {
        PlayerStateWriter writer("The test's tutorial");
        writer.PlayerState.SetActiveFTUEPhases(static_cast<int32_t>(phase));
        writer.PlayerState.SetCompletedFTUEPhases(~static_cast<int32_t>(phase));
        writer.Dispose();
    }
    static bool IsComplete(Phase phase) { return FTUEManager::IsPhaseComplete(phase); }
    static bool IsOpen(Overlay page) { return OverlaySystem::Instance()->IsOpen(page); }

    static std::optional<Direction> PromptedMove() {
        for (const auto& [page, direction] : Prompts) {
            if (IsOpen(page)) return direction;
        }
        return std::nullopt;
    }
    static std::string PromptText() {
        for (const auto& [page, direction] : Prompts) {
            if (IsOpen(page))
                return GuiPageRegistry::Instance()
                    ->GetGuiPageIfLoaded(page)
                    ->Owner()
                    .GetInSubtree<platform::Text>()
                    ->text;
        }
        return {};
    }
    void WaitForLesson() {
        RunUntil([] { return TimeScaler::Game() == 0; }, 60);
    }
    // Plays like a beginner, who only does what a prompt asks for once time stands still.
    void FollowPromptsUntil(const std::function<bool()>& condition, double timeout = 60) {
        for (double time = 0; !condition(); time += 1.0 / 30) {
            ASSERT_LT(time, timeout) << Whereabouts();
            ASSERT_FALSE(Movement().IsDeadState()) << Whereabouts();
            if (TimeScaler::Game() > 0) {
                RunFrame();
            } else {
                ASSERT_TRUE(PromptedMove()) << Whereabouts();
                m_prompts += PromptText();
                Swipe(*PromptedMove());
                ++m_lessons;
            }
        }
    }

    static std::string Repeat(std::string_view segments, int count) {
        std::string road;
        for (int i = 0; i < count; ++i) road += segments;
        return road;
    }

    static void ExpectNothingIsLeft() {
        for (const auto& [page, direction] : Prompts) EXPECT_FALSE(IsOpen(page)) << EnumName(page);
        for (const Overlay page : Hints) EXPECT_FALSE(IsOpen(page)) << EnumName(page);
        EXPECT_FALSE(FTUEManager::LeftDisabled() || FTUEManager::RightDisabled() ||
                     FTUEManager::JumpDisabled() || FTUEManager::RollDisabled());
        EXPECT_EQ(TimeScaler::Game(), 1);
    }

    int m_lessons = 0;
    std::string m_prompts; // of these lessons
};

// --- The characters' abilities ---

struct CharacterCase {
    CharacterDefines::Type Character;
    Phase Tutorial;
    std::string_view Prompts;
    int Enemies;
};
const CharacterCase CharacterCases[] = {
    {CharacterDefines::Type::Brakka, Phase::Tutorial_Brakka, "向上滑动，跳起来！在空中向下滑动！", 4},
    {CharacterDefines::Type::Umbrik, Phase::Tutorial_Umbrik, "向下滑动，翻滚！向下滑动，翻滚！", 4},
    {CharacterDefines::Type::Crocan, Phase::Tutorial_Crocan, "向下滑动，翻滚！", 4}};

class CharacterTutorial : public LaterTutorials,
                          public testing::WithParamInterface<std::tuple<CharacterCase, float>> {};

TEST_P(CharacterTutorial, ShowsTheAbilityOnceWithoutAHit) {
    const auto& [expected, speed] = GetParam();
    PrepareTeam(None, expected.Character, None);
    MakeDue(expected.Tutorial);
    SetRunSpeed(speed);
    StartRun();
    int64_t rings = 0;
    FollowPromptsUntil([&] {
        EXPECT_GE(Score().CurrentHeldRings(), rings) << "the runner was hit, " << Whereabouts();
        rings = Score().CurrentHeldRings();
        return IsComplete(expected.Tutorial);
    });
    RunFor(0.5);
    EXPECT_EQ(m_prompts, expected.Prompts);
    EXPECT_EQ(GetStat(Stat::EnemiesDestroyed_Run), expected.Enemies);
    ExpectNothingIsLeft();

    Runner().KillPlayer();
    WaitForResults();
    StartRun();
    RunFor(12);
    EXPECT_EQ(GetStat(Stat::EnemiesDestroyed_Run), 0);
    EXPECT_EQ(TimeScaler::Game(), 1);
}

INSTANTIATE_TEST_SUITE_P(LaterTutorials, CharacterTutorial,
                         testing::Combine(testing::ValuesIn(CharacterCases), testing::Values(14.0f, 26.0f)),
                         [](const auto& info) {
                             return std::string(EnumName(std::get<0>(info.param).Character)) + "At" +
                                    std::to_string(static_cast<int>(std::get<1>(info.param)));
                         });

TEST_F(LaterTutorials, TheHandMovesBesideTheRunner) {
    PrepareTeam(None, Brakka, None);
    MakeDue(Phase::Tutorial_Brakka);
    StartRun();
    for (const auto& [page, prompt] : {std::pair("gesture_up", "slam"), std::pair("gesture_down", "Air")}) {
        WaitForLesson();
        const float left = CameraController::FindMainCamera()
                               ->WorldToScreen(Runner().CurrentPosition() - glm::vec3(0.5f, 0, 0))
                               .x;
        const Object& hand = *Scenes::FindObject(page)->FindDescendant(prompt)->FindDescendant("hand");
        for (int frame = 0; frame < 45; ++frame) { // one movement of the hand
            RunFrame();
            ASSERT_LT(
                (Canvas::Of(hand)->ToPixels(hand) * glm::vec3(hand.Get<Rectangle>()->LocalArea().Max, 1)).x,
                left);
        }
        Swipe(*PromptedMove());
    }
}

// At the highest speed, the second lesson begins while the hand is still returning from the first one's move.
TEST_F(LaterTutorials, TheWayBackOfTheHandDoesNotMakeTheNextMove) {
    PrepareTeam(None, Brakka, None);
    MakeDue(Phase::Tutorial_Brakka);
    StartRun();
    WaitForLesson();
    const glm::vec2 center = Screen::Size() / 2;
    Input::Device().Press(0, center);
    for (const float height : {160, 160, 140, 120, 100, 80, 60, 40, 20}) {
        RunFrame();
        Input::Device().Move(0, center + glm::vec2(0, height));
    }
    Input::Device().Lift(0);
    WaitForLesson();
    EXPECT_EQ(PromptedMove(), Direction::Down);
}

TEST_F(LaterTutorials, ADeathOrAQuitInTheMiddleLeavesNothingBehind) {
    PrepareTeam(None, Umbrik, None);
    MakeDue(Phase::Tutorial_Umbrik);
    StartRun();
    WaitForLesson();
    TapAndWait("pause");
    RunFor(1);
    EXPECT_EQ(PromptedMove(), Direction::Down) << "the pause must not end the lesson";
    TapAndWait("quit");
    WaitForResults();
    ExpectNothingIsLeft();
    EXPECT_FALSE(IsComplete(Phase::Tutorial_Umbrik));

    StartRun();
    FollowPromptsUntil([] { return IsOpen(Overlay::umbrik_ftue_02); });
    Runner().KillPlayer();
    WaitForResults();
    ExpectNothingIsLeft();
}

TEST_F(LaterTutorials, AnEagerPlayerLeavesNoPromptBehind) {
    PrepareTeam(None, Crocan, None);
    MakeDue(Phase::Tutorial_Crocan);
    StartRun();
    // The prompt is still opening when the player makes the move.
    RunUntil([&] {
        Swipe(Direction::Down);
        return IsComplete(Phase::Tutorial_Crocan);
    });
    RunFor(0.5);
    ExpectNothingIsLeft();
}

TEST_F(LaterTutorials, UmbriksShadowHitsTheMineForAQuickPlayerFromAnotherLane) {
    PrepareTeam(None, Umbrik, None);
    MakeDue(Phase::Tutorial_Umbrik);
    StartRun();
    FollowPromptsUntil([] { return IsOpen(Overlay::umbrik_ftue_02); });
    Swipe(Direction::Left);
    RunUntil([] { return PromptedMove().has_value(); });
    Swipe(*PromptedMove());
    RunUntil([] { return IsComplete(Phase::Tutorial_Umbrik); });
    EXPECT_EQ(GetStat(Stat::EnemiesDestroyed_Run), 4);
}

TEST_F(LaterTutorials, ADashEndsAtTheLessonWithoutRemovingItsEnemies) {
    PrepareTeam(None, Crocan, None);
    MakeDue(Phase::Tutorial_Crocan);
    SetJunctionInterval(m_secondsUntilRebasing);
    StartRun();
    RunUntil([] { return Runner().CurrentPosition().z > 90; });
    Dashing::Instance()->RequestInstantDash();
    RunFrame();
    EXPECT_TRUE(Dashing::IsDashing());
    FollowPromptsUntil([] { return IsComplete(Phase::Tutorial_Crocan); });
    EXPECT_EQ(GetStat(Stat::EnemiesDestroyed_Run), 4);
}

TEST_F(LaterTutorials, ThePromptsTakeThePlaceOfTheNextRival) {
    PrepareTeam(None, Umbrik, None);
    MakeDue(Phase::Tutorial_Umbrik);
    StartRun();
    RunFor(0.5);
    EXPECT_TRUE(GuiPageRegistry::Instance()->IsLoaded(Overlay::gesture_down))
        << "loading it later drops frames";
    FollowPromptsUntil([] { return IsOpen(Overlay::umbrik_ftue_03); });
    RunFor(0.3);
    const CanvasGroup& rival = *Scenes::FindObject("rival")->Get<CanvasGroup>();
    EXPECT_EQ(rival.alpha, 0);
    RunUntil([] { return IsComplete(Phase::Tutorial_Umbrik); });
    RunFor(0.3);
    EXPECT_EQ(rival.alpha, 1);
}

TEST_F(LaterTutorials, ACharactersTutorialAlsoFollowsASwap) {
    StartWithTeam(Brakka, Velko, None);
    MakeDue(Phase::Tutorial_Brakka);
    SwapTo(0);
    FollowPromptsUntil([] { return IsComplete(Phase::Tutorial_Brakka); });
    EXPECT_EQ(m_lessons, 2);
    ExpectNothingIsLeft();
}

// --- The boss ---

TEST_F(LaterTutorials, TheFirstRunWithABossTeachesToAvoidAMineAndToSendOneBack) {
    Start();
    MakeDue(Phase::Tutorial_Boss);
    StartEventRun(MakeEventWith("boss", "vorbek"));
    RunFor(0.5);
    for (const Overlay page : {Overlay::gesture_left, Overlay::gesture_down, Overlay::vorbek_ftue_01})
        EXPECT_TRUE(GuiPageRegistry::Instance()->IsLoaded(page)) << "loading it later drops frames";
    std::vector<Overlay> hints;
    int64_t rings = 0;
    const auto follow = [&](const std::function<bool()>& condition) {
        FollowPromptsUntil([&] {
            EXPECT_GE(Score().CurrentHeldRings(), rings) << "the runner was hit, " << Whereabouts();
            rings = Score().CurrentHeldRings();
            for (const Overlay page : Hints) {
                if (IsOpen(page) && std::ranges::count(hints, page) == 0) hints.push_back(page);
            }
            return condition();
        });
    };
    follow([] { return IsComplete(Phase::Tutorial_Boss); });
    follow([] { return !IsOpen(Overlay::vorbek_ftue_04); });
    EXPECT_EQ(m_lessons, 2);
    EXPECT_EQ(GetStat(Stat::VorbekHit_Run), 1);
    EXPECT_EQ(hints, (std::vector{Overlay::vorbek_ftue_01, Overlay::vorbek_ftue_02, Overlay::vorbek_ftue_03,
                                  Overlay::vorbek_ftue_04}));
    ExpectNothingIsLeft();
}

TEST_F(LaterTutorials, TheBossTutorialHidesTheEventsScoreAndLeavesTheRunnerFree) {
    Start();
    MakeDue(Phase::Tutorial_Boss);
    StartEventRun(MakeEventWith("boss", "vorbek"));
    WaitForLesson();
    RunFor(0.3);
    EXPECT_EQ(Scenes::FindObject("event")->Get<CanvasGroup>()->alpha, 0);

    const Object& card = *Scenes::FindObject("vorbek_ftue_01/SafeZone/hint");
    const Area area = card.Get<Rectangle>()->LocalArea();
    const float top = (Canvas::Of(card)->ToPixels(card) * glm::vec3(area.Max, 1)).y;
    const glm::vec3 heel = Runner().CurrentPosition() - glm::vec3(0, 0, 0.3f);
    EXPECT_LT(top, CameraController::FindMainCamera()->WorldToScreen(heel).y);
}

TEST_F(LaterTutorials, TheBossTutorialComesAgainUntilThePlayerReachesItsEnd) {
    Start();
    MakeDue(Phase::Tutorial_Boss);
    StartEventRun(MakeEventWith("boss", "vorbek"));
    WaitForLesson();
    TapAndWait("pause");
    Back();
    RunFor(5); // with the countdown
    EXPECT_EQ(PromptedMove(), Direction::Left) << "the back key must not end the lesson";
    TapAndWait("pause");
    TapAndWait("quit");
    Tap("confirmQuit");
    WaitForResults();
    ExpectNothingIsLeft();
    Restart();

    StartEventRun(MakeEventWith("boss", "vorbek"));
    FollowPromptsUntil([] { return IsOpen(Overlay::vorbek_ftue_03); });
    Runner().KillPlayer();
    WaitForResults();
    ExpectNothingIsLeft();

    StartEventRun(MakeEventWith("boss", "vorbek"));
    FollowPromptsUntil([] { return IsComplete(Phase::Tutorial_Boss); });
    EXPECT_EQ(m_lessons, 4);
    Runner().KillPlayer();
    WaitForResults();
    ExpectNothingIsLeft();

    StartEventRun(MakeEventWith("boss", "vorbek"));
    RunFor(12);
    EXPECT_EQ(TimeScaler::Game(), 1);
}

// --- The junction ---

class JunctionTutorial : public LaterTutorials {
protected:
    void StartWithTwo(float interval) {
        PrepareTeam(Fenlo, Velko, None);
        MakeDue(Phase::Tutorial_Junction);
        SetRunSpeed(14);
        SetJunctionInterval(interval);
        StartRun();
    }
    static bool IsChoosing() { return TheTeam().TeamSwapState() == SwapState::Selecting; }
};

TEST_F(JunctionTutorial, LeadsABeginnerThroughTheTunnelToTheOtherRunner) {
    StartWithTwo(1);
    WaitForLesson();
    EXPECT_TRUE(IsVisible("reasons")) << "for taking the tunnel";
    Photograph("build/tutorial_junction.png");
    FollowPromptsUntil(IsChoosing);
    EXPECT_EQ(m_lessons, 1);
    WaitForPages();
    RunFor(0.5);
    EXPECT_TRUE(IsVisible("tutorialTarget"));
    Photograph("build/tutorial_switch.png");
    Tap("tutorialTarget");
    WaitFor(SwapState::None);
    EXPECT_EQ(Runner().GetCharacterType(), Fenlo);
    EXPECT_TRUE(IsComplete(Phase::Tutorial_Junction));
    ExpectNothingIsLeft();

    RunUntil(IsChoosing, 90);
    WaitForPages();
    EXPECT_FALSE(IsVisible("tutorialTarget"));
}

TEST_F(JunctionTutorial, ComesNoEarlierThanAnyJunction) {
    StartWithTwo(20);
    const Track& road = *TracksManager::Instance()->GetTrack(Track::Type::Main);
    const double start = Time::Scaled();
    RunUntil([&] { return road.GetLastSegment()->Section()->Name().ends_with("TutorialJunction"); }, 60);
    EXPECT_GT(Time::Scaled() - start, 17);
}

TEST_F(JunctionTutorial, TeachesAPlayerInTheRightLaneToo) {
    StartWithTwo(1);
    Swipe(Direction::Right);
    WaitForLesson();
    FollowPromptsUntil(IsChoosing);
    EXPECT_EQ(m_lessons, 1);
}

TEST_F(JunctionTutorial, ComesAgainForAPlayerWhoMissesTheTunnel) {
    StartWithTwo(8);
    WaitForLesson();
    Swipe(Direction::Right);
    RunFor(0.5);
    Swipe(Direction::Left);
    RunUntil([] { return GetStat(Stat::Junctions_Run) == 1; });
    EXPECT_FALSE(IsComplete(Phase::Tutorial_Junction));
    // The second time, nobody chooses either.
    FollowPromptsUntil(IsChoosing);
    WaitFor(SwapState::None);
    EXPECT_EQ(Runner().GetCharacterType(), Fenlo) << "the time-out must do what the hand shows";
    EXPECT_TRUE(IsComplete(Phase::Tutorial_Junction));
}

// --- The tether ---

TEST_F(LaterTutorials, TheFirstTetherRideShowsHowToSwing) {
    SetRoad(R"(<segment name="PickUp-01">
        <use template="track/power_up" m_powerUpType="Grapplex" m_lane="Middle" Distance="15"/></segment>)" +
            Repeat(PlainRoad, 14));
    Start();
    PropertyReference(PowerUpManager::Instance(), "m_basePowerUpChancePercent").Set(100.0f);
    SetRunSpeed(26);
    MakeDue(Phase::Tutorial_Grapplex);
    StartRun();
    for (const bool isFirst : {true, false}) {
        RunUntil([] { return Runner().isOnGrapplex(); });
        RunFor(1);
        EXPECT_EQ(IsOpen(Overlay::ftue_grapplex), isFirst);
        if (isFirst) Photograph("build/tutorial_tether.png");
        RunUntil([] { return !Runner().isOnGrapplex(); });
        RunFor(0.5);
        ExpectNothingIsLeft();
        EXPECT_TRUE(IsComplete(Phase::Tutorial_Grapplex));
    }
}

} // namespace
