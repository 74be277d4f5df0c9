#include "screens/hud/GameplayHud.h"

#include "content/scoring/Combo.h"
#include "content/scoring/Dashing.h"
#include "core/events/PQEventDispatch.h"
#include "platform/interface/Canvas.h"
#include "platform/interface/Image.h"
#include "platform/interface/Rectangle.h"
#include "platform/interface/Text.h"
#include "platform/objects/Scene.h"
#include "presentation/camera/CameraController.h"
#include "profile/PlayerState.h"
#include "profile/PlayerStateWriter.h"
#include "profile/missions/Mission.h"
#include "profile/missions/MissionManager.h"
#include "screens/hud/ComboOverlay.h"
#include "screens/hud/FloatingScoreLabel.h"
#include "shell/EventNames.h"
#include "shell/flow/PauseSystem.h"
#include "shell/time/TimeScaler.h"
#include "tests/EventFixtures.h"
#include "tests/RunTest.h"
#include "tests/TextFaults.h"
#include "ui/stacks/OverlaySystem.h"

#include <set>

namespace Zephrun {
namespace {

class Hud : public RunTest {
protected:
    using Criteria = Scoring::ScoreCriteria;
    using Overlay = OverlayPageIdentifier;
    using Strings = std::vector<std::string>;

    void Begin() {
        StartOn(PlainRoad);
        // Completing it would show a banner in the middle of a test.
        MissionManager::Instance()->GetCurrentMission(true)->m_NumericalTarget =
            std::numeric_limits<int32_t>::max();
        WaitForHud();
    }
    void WaitForHud() {
        RunUntil([] { return IsOpen(Overlay::ingameHUD); });
        WaitForPages();
    }
    void Quit() {
        Back();
        WaitForPages();
        PauseSystem::Instance()->RequestQuit();
        WaitForResults();
    }
    void Book(Criteria criteria) {
        Scoring::AddScore(criteria, 1);
        RunFor(0.05);
    }

    static OverlaySystem& Overlays() { return *OverlaySystem::Instance(); }
    static bool IsOpen(Overlay overlay) { return Overlays().IsOpen(overlay); }
    static bool Shows(std::string_view text) { return std::ranges::count(VisibleTexts(), text) > 0; }
    static GameplayHud& Page() { return *Scenes::FindFirst<GameplayHud>(); }
    static ComboOverlay& ComboPage() { return *Scenes::FindFirst<ComboOverlay>(); }
    static const std::string& HudText(std::string_view name) {
        return Page().Owner().FindDescendant(name)->Get<Text>()->text;
    }
    static Strings TextsOf(const Object& page) {
        Strings texts;
        for (const Text* text : page.GetAllInSubtree<Text>()) texts.push_back(text->text);
        return texts;
    }
    static Strings FloatingScores() { return TextsOf(*Scenes::FindObject("ingame_floating_score")); }
};

TEST_F(Hud, ShowsTheCountsOfTheRun) {
    Begin();
    TimeScaler::SetPause(0);
    Scoring::AddScore(Criteria::RingsCollected, 1000);
    Score().SetCurrentHeldRings(87);
    RunFor(0.5);
    EXPECT_EQ(HudText("score"), Format("{0:n0}", Score().GetTotalScore()));
    EXPECT_TRUE(Shows("87"));

    for (const auto& [meters, text] : {std::pair(9999, "9999米"), {10000, "10千米"}, {12999, "12千米"}}) {
        PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::DistanceRun,
                                    meters - GetStat(Stat::DistanceRun_Run));
        RunFor(0.05);
        EXPECT_TRUE(Shows(text)) << ScreenText();
    }

    // Five premium rings were paid out at a death, and the revive left three of them.
    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::KRRCollected, 5);
    PlayerStats::Instance()->ResetStatsBetweenRevives();
    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::KRRCollected, 2);
    {
        PlayerStateWriter writer("test");
        writer.PlayerState.AddFreeKorrinRings(3);
    }
    EXPECT_EQ(Page().CurrentKorrinRings(), 5);
}

TEST_F(Hud, TheDoublerDoublesTheMultiplierUntilItRunsOut) {
    Begin();
    {
        PlayerStateWriter writer("test");
        writer.PlayerState.SetGlobalMultiplier(1.5f);
    }
    Runner().SetScoreDoublerMode(true);
    RunFor(1);
    EXPECT_EQ(HudText("multiplierText"), "x3");
    EXPECT_EQ(Page().BaseGlobalMultiplier(), "x1.5");
    EXPECT_EQ(Page().SpriteMultiplierValueAsPercentageString(), "+0%");
    EXPECT_TRUE(IsVisible("doublerTime"));

    RunUntil([] { return !Runner().IsInScoreDoublerMode(); });
    RunFrame();
    EXPECT_EQ(HudText("multiplierText"), "x1.5");
    EXPECT_FALSE(IsVisible("doublerTime"));
}

TEST_F(Hud, TheBadgeShowsOnlyWhenAnEarlierBestIsPassedDuringTheRun) {
    constexpr auto badge = "新纪录！";
    Begin();
    Scoring::AddScore(Criteria::RingsCollected, 100);
    RunFor(0.1);
    EXPECT_FALSE(Shows(badge)); // the first run has nothing to beat
    Quit();

    StartRun();
    WaitForHud();
    EXPECT_FALSE(Shows(badge));
    Scoring::AddScore(Criteria::RingsCollected, 200);
    RunFor(0.1);
    EXPECT_TRUE(Shows(badge));
    Quit();

    // This run passes the best in its very last frame.
    StartRun();
    WaitForHud();
    EXPECT_FALSE(Shows(badge));
    Scoring::AddScore(Criteria::RingsCollected, 400);
    PauseSystem::Instance()->RequestPause(true);
    PauseSystem::Instance()->RequestQuit();
    WaitForResults();
    StartRun();
    WaitForHud();
    EXPECT_FALSE(Shows(badge));
}

TEST_F(Hud, TheBadgeAndTheOtherNoticesDoNotCoverEachOther) {
    const auto pixelsOf = [](std::string_view page, std::string_view name) {
        const Object& root = *Scenes::FindObject(page);
        const Object& object = *root.FindDescendant(name);
        const Area area = object.Get<Rectangle>()->LocalArea();
        const glm::mat3x2 toPixels = root.Get<Canvas>()->ToPixels(object);
        return Area{toPixels * glm::vec3(area.Min, 1), toPixels * glm::vec3(area.Max, 1)};
    };
    Start();
    StartEventRun(MakeEventWith("score", "title"));
    Page().Owner().FindDescendant("newBest")->SetActive(true);
    RunUntil([] { return IsVisible("eventPanel"); });
    RunFor(0.5);
    EXPECT_TRUE(
        pixelsOf("ingame HUD", "newBest").Intersect(pixelsOf("ingame_event", "eventPanel")).IsEmpty());
    Overlays().ShowPage(Overlay::sprite_ingame_feedback);
    RunFor(0.3);
    EXPECT_FALSE(Shows("新纪录！"));
}

TEST_F(Hud, AFullMeterPromptsForTheDashUntilItStarts) {
    Begin();
    const Image& fill = *Page().Owner().FindDescendant("dashFill")->Get<Image>();
    Dashing::Instance()->IncreaseCharge(40);
    RunFor(0.1);
    EXPECT_FLOAT_EQ(fill.fillAmount, 0.4f);
    EXPECT_FALSE(IsVisible("hand"));

    Dashing::Instance()->FillDashMeter();
    RunFor(0.3);
    EXPECT_TRUE(IsVisible("hand"));

    // A team swap hides the page for a while, perhaps just when the meter fills up.
    Overlays().HidePage(Overlay::ingameHUD);
    Dashing::Instance()->FillDashMeter();
    WaitForPages();
    EXPECT_FALSE(IsVisible("hand"));
    Overlays().ShowPage(Overlay::ingameHUD);
    WaitForPages();
    EXPECT_TRUE(IsVisible("hand"));

    Overlays().ShowPage(Overlay::gesture_right);
    RunFor(0.3);
    EXPECT_FALSE(Shows("双击屏幕，开始冲刺！")) << "the tutorial asks for another move";
    Overlays().HidePage(Overlay::gesture_right);
    RunFor(0.3);
    EXPECT_TRUE(Shows("双击屏幕，开始冲刺！"));

    Dashing::Instance()->RequestDash();
    RunFor(0.5);
    EXPECT_FALSE(IsVisible("hand"));
    EXPECT_LT(fill.fillAmount, 1);
}

TEST_F(Hud, ACrashHidesThePromptForTheDash) {
    StartOn(R"(<segment name="A-1"><obstacle m_type="High" m_lane="Middle" Distance="25"/></segment>)");
    Dashing::Instance()->FillDashMeter();
    RunFor(0.3);
    EXPECT_TRUE(IsVisible("hand"));
    RunUntil([] { return Movement().IsDeadState(); });
    RunFor(0.3);
    EXPECT_FALSE(IsVisible("hand"));
}

TEST_F(Hud, AfterThreeDashesTheFullMeterGlowsWithoutThePrompt) {
    Begin();
    for (const bool isPrompted : {true, true, true, false}) {
        Dashing::Instance()->FillDashMeter();
        RunFor(0.3);
        EXPECT_EQ(IsVisible("hand"), isPrompted);
        EXPECT_TRUE(Page().Owner().FindDescendant("charged")->IsActive());
        Dashing::Instance()->RequestDash();
        RunFor(0.3);
    }
}

TEST_F(Hud, NoticesCloseThemselvesAndCanOpenAgain) {
    Begin();
    for (int round = 0; round < 2; ++round) {
        Overlays().ShowPage(Overlay::ingame_freerevive);
        Overlays().ShowPage(Overlay::ingame_combo_protected);
        RunFor(1.9);
        EXPECT_TRUE(Shows("免费复活") && Shows("连击保住了！"));
        RunFor(0.6);
        EXPECT_FALSE(Shows("免费复活") || Shows("连击保住了！"));
    }
}

TEST_F(Hud, TheInfoBarStaysForFiveSecondsAfterTheLatestCompletion) {
    Begin();
    auto& mission = Object::Make("mission").Add<Mission>();
    mission.m_description = "first";
    PQEventDispatch::GenerateEvent(EventNames::ShowMissionCompleted, mission);
    RunFor(2);
    EXPECT_TRUE(Shows("first"));
    PQEventDispatch::GenerateEvent(EventNames::ShowEventCompleted, "header", "second");
    RunFor(4.9);
    EXPECT_TRUE(Shows("second") && IsVisible("eventIcon"));
    RunFor(0.6);
    EXPECT_FALSE(Shows("second"));
}

TEST_F(Hud, NothingOfARunIsLeftOnTheResultsOrInTheNextRun) {
    Begin();
    const auto namesOnScreen = [] {
        std::multiset<std::string> names;
        Canvas::VisitAll([&](Graphic& graphic, const InheritedState&) { names.insert(graphic.Name()); });
        return names;
    };
    Overlays().HidePage(Overlay::ingame_mission); // its panels would be on screen
    RunUntil([] { return !IsVisible("swipeLegend"); }, 5);
    const auto clean = namesOnScreen();

    Dashing::Instance()->FillDashMeter();
    Runner().SetScoreDoublerMode(true);
    Overlays().ShowPage(Overlay::ingame_freerevive);
    Overlays().ShowPage(Overlay::ingame_combo_protected);
    PQEventDispatch::GenerateEvent(EventNames::ShowEventCompleted, "header", "done");
    Book(Criteria::EnemiesDestroyed);
    const auto busy = namesOnScreen();
    Quit();
    Canvas::VisitAll([](Graphic& graphic, const InheritedState&) {
        const std::string& page = graphic.Owner().Root().Name();
        EXPECT_FALSE(page.starts_with("ingame") || page == "combo") << page;
    });

    StartRun();
    WaitForHud();
    EXPECT_TRUE(IsVisible("swipeLegend")); // it opens every run
    Overlays().HidePage(Overlay::ingame_mission);
    RunUntil([] { return !IsVisible("swipeLegend"); }, 5);
    // This run may have passed the short first one.
    Page().Owner().FindDescendant("newBest")->SetActive(false);
    EXPECT_NE(busy, clean);
    EXPECT_EQ(namesOnScreen(), clean);
}

TEST_F(Hud, AnimationsThatWereCutShortDoNotResume) {
    Begin();
    for (int step = 0; step < 5; ++step) Book(Criteria::Hoop);
    EXPECT_TRUE(IsVisible("levelRays"));
    Combo::Instance()->BreakCombo();
    RunFor(0.5);
    Book(Criteria::Hoop);
    EXPECT_FALSE(IsVisible("levelRays"));

    // The count flashes when the end of the run banks the rings.
    Score().SetCurrentHeldRings(10);
    Quit();
    TapAndWait("continue");
    BackAndWait(); // closes the question about reminders
    Tap("start");
    RunUntil([] { return IsOpen(Overlay::ingameHUD); });
    RunFor(0.05);
    EXPECT_EQ(Page().Owner().FindDescendant("number")->Get<Text>()->color, Color::Rgb(0xFFFFFF));
}

TEST_F(Hud, TheFriendsScoreReturnsWithTheHudButNotInTheNextRun) {
    Begin();
    Overlays().ShowPage(Overlay::ingame_friend_score);
    Overlays().HidePage(Overlay::ingameHUD);
    WaitForPages();
    EXPECT_FALSE(IsOpen(Overlay::ingame_friend_score));
    Overlays().ShowPage(Overlay::ingameHUD);
    WaitForPages();
    EXPECT_TRUE(IsOpen(Overlay::ingame_friend_score));

    Quit();
    StartRun();
    WaitForHud();
    EXPECT_FALSE(IsOpen(Overlay::ingame_friend_score));
}

TEST_F(Hud, OnlyThePauseButtonTakesTouches) {
    Begin();
    for (const char* page : {"ingame HUD", "combo", "ingame_floating_score", "ingame_dashchargedprompt",
                             "ingame_combo_protected", "ingame_freerevive"}) {
        for (const Graphic* graphic :
             Scenes::FindObject(page)->GetAllInSubtree<Graphic>(Object::Include::Inactive))
            EXPECT_EQ(graphic->takesTouches, graphic->Name() == "pause") << page << ": " << graphic->Name();
    }
    Tap("pause");
    EXPECT_TRUE(PauseSystem::IsGamePaused());
}

TEST_F(Hud, AllocatesNothingWhileNoTextChanges) {
    Begin();
    Scoring::AddScore(Criteria::RingsCollected, 1000);
    Dashing::Instance()->FillDashMeter();
    Runner().SetScoreDoublerMode(true);
    Book(Criteria::Touchdown);
    TimeScaler::SetPause(0);
    EXPECT_EQ(CountAllocations(2), 0);
    EXPECT_TRUE(IsOpen(Overlay::combo));
}

TEST_F(Hud, WidgetsReadTheProfile) {
    ReplaceData("scenes/widgets.xml", R"xml(<scene><canvas camera="camera">
        <object name="camera"><Camera isOrthographic="true" layers="0" order="99"/></object>
        <image name="banner"><TeamColouriser/></image>
        <text><KorrinRingsLabel/></text>
        <text text="{this.IsCharacterOwned}"><CharacterOwnershipHelper m_character="Velko"/></text>
        <text text="{this.IsCharacterOwned}"><CharacterOwnershipHelper m_character="Fenlo"/></text>
        <text text="{this.IsCharacterNotOwned}"><CharacterOwnershipHelper m_character="None"/></text>
      </canvas></scene>)xml");
    Start();
    Scenes::Load("widgets");
    RunFor(0.1);
    EXPECT_TRUE(ScreenText().ends_with("今日珂琳环 0/10|True|False|True|")) << ScreenText();
    EXPECT_EQ(Scenes::FindObject("canvas/banner")->Get<Image>()->color, Color::Rgb(0x002876));
}

// --- The combo ---

TEST_F(Hud, TheComboFollowsItsChain) {
    Begin();
    EXPECT_EQ(ComboPage().ComboTimerNormalised(), 0);
    Book(Criteria::Hoop);
    EXPECT_EQ(TextsOf(ComboPage().Owner()), (Strings{"1", "连击", "穿过！", "+20"}));

    // The fourth and the later steps reuse labels that are still on screen.
    for (int step = 2; step <= 6; ++step) Book(Criteria::NearMiss);
    EXPECT_EQ(TextsOf(ComboPage().Owner()), (Strings{"6", "连击", "好险！", "+20", "+20", "+25"}));
    EXPECT_EQ(FindTextFaults(), Strings{}) << "the points of a fast chain cover each other";
    EXPECT_TRUE(IsVisible("levelRays"));
    RunFor(Combo::Instance()->MaxComboTimer() / 2);
    EXPECT_NEAR(ComboPage().ComboTimerNormalised(), 0.5f, 0.05f);

    Combo::Instance()->BreakCombo();
    RunFor(0.1);
    EXPECT_TRUE(Shows("6")); // while it fades
    Book(Criteria::SpringHit);
    RunFor(0.3);
    EXPECT_EQ(TextsOf(ComboPage().Owner()), (Strings{"1", "连击", "弹起！", "+20"}));
    RunFor(Combo::Instance()->MaxComboTimer());
    EXPECT_TRUE(ComboPage().IsHidden());
}

TEST_F(Hud, TheComboHidesAtAJunctionAndReturnsOnlyForALivingChain) {
    Begin();
    for (const bool breaks : {false, true}) {
        Book(Criteria::Hoop);
        PQEventDispatch::GenerateEvent(EventNames::StartBankRings);
        RunFor(0.9);
        EXPECT_TRUE(IsOpen(Overlay::combo));
        RunFor(0.5);
        EXPECT_FALSE(IsOpen(Overlay::combo));

        PQEventDispatch::GenerateEvent(EventNames::EndTeamSwap);
        RunFor(1.9);
        EXPECT_FALSE(IsOpen(Overlay::combo));
        if (breaks) Combo::Instance()->BreakCombo();
        RunFor(0.2);
        EXPECT_EQ(IsOpen(Overlay::combo), !breaks);
        EXPECT_FALSE(IsVisible("action")) << "the last step was long ago";
    }
}

TEST_F(Hud, AChainThatStartsInATunnelReturnsWithItsOwnCount) {
    Begin();
    for (int step = 0; step < 3; ++step) Book(Criteria::NearMiss);
    Combo::Instance()->BreakCombo();
    PQEventDispatch::GenerateEvent(EventNames::StartBankRings);
    Book(Criteria::Hoop);
    PQEventDispatch::GenerateEvent(EventNames::EndTeamSwap);
    RunFor(2.1);
    EXPECT_EQ(TextsOf(ComboPage().Owner()).front(), "1");
    RunFor(1);
    EXPECT_EQ(TextsOf(ComboPage().Owner()), (Strings{"1", "连击", "穿过！", "+20"}));
}

// --- The floating scores ---

TEST_F(Hud, QuickKillsInOneLaneShareALabelAtTheRunnersFeet) {
    Begin();
    Book(Criteria::Hoop);
    EXPECT_EQ(FloatingScores(), Strings{});
    Book(Criteria::EnemiesDestroyed);
    RunFor(0.5);
    Book(Criteria::EnemiesDestroyed);
    EXPECT_EQ(FloatingScores(), Strings{"200"});

    Swipe(Direction::Left);
    RunFor(0.6);
    Book(Criteria::EnemiesDestroyed);
    EXPECT_EQ(FloatingScores(), (Strings{"200", "100"}));
    const Object& label = *Scenes::FindObject("ingame_floating_score/third");
    const glm::vec2 runner = CameraController::FindMainCamera()->WorldToScreen(Runner().Owner().Position());
    EXPECT_LT(glm::distance(label.GetInAncestors<Canvas>()->ToPixels(label)[2], runner), 20);

    // A label is still on screen for a moment after it has stopped accepting points.
    RunFor(2);
    Book(Criteria::EnemiesDestroyed);
    EXPECT_EQ(FloatingScores(), (Strings{"100", "100"}));
    RunFor(0.5);
    EXPECT_EQ(FloatingScores(), Strings{"100"});
}

// The player reads the road ahead of the runner.
TEST_F(Hud, TheFloatingScoresStayBelowTheRunnersFeetAndFadeWithinASecond) {
    Begin();
    Book(Criteria::EnemiesDestroyed);
    const Text& points = *Scenes::FindObject("ingame_floating_score")->GetInSubtree<Text>();
    for (const double secondsToNextKill : {1.0, 0.9}) {
        RunFor(0.25);
        EXPECT_EQ(points.color.A, 1);
        const float feet = CameraController::FindMainCamera()->WorldToScreen(Runner().Owner().Position()).y;
        EXPECT_LT(points.Owner().GetInAncestors<Canvas>()->ToPixels(points.Owner())[2].y, feet - 20);
        RunFor(secondsToNextKill - 0.25);
        EXPECT_EQ(points.color.A, 0);
        Book(Criteria::EnemiesDestroyed);
    }
}

TEST_F(Hud, TheInfoBarDoesNotCoverTheFloatingScores) {
    Begin();
    PQEventDispatch::GenerateEvent(EventNames::ShowEventCompleted, "header", "done");
    Book(Criteria::EnemiesDestroyed);
    RunFor(0.5); // until both have arrived
    const auto pixelIn = [](const Object& object, const glm::vec2& point) {
        return object.GetInAncestors<Canvas>()->ToPixels(object) * glm::vec3(point, 1);
    };
    const Text& points = *Scenes::FindObject("ingame_floating_score")->GetInSubtree<Text>();
    const Object& bar = *Scenes::FindObject("infoBar");
    EXPECT_GT(pixelIn(points.Owner(), {0, -points.size / 2}).y,
              pixelIn(bar, bar.Get<Rectangle>()->LocalArea().Max).y);
}

} // namespace
} // namespace Zephrun
