/*
 * Plays the overlays that appear during a run and checks their texts, their timing and how they
 * affect each other: the banked rings, the companion's notices, the saved combo and the info bar.
 * An event or ShowPage sets them off, and the tests then look at the screen after fixed times.
 * Separate tests let a pause, a team swap or the end of the run fall into the middle.
 */
#include "core/events/PQEventDispatch.h"
#include "platform/interface/Image.h"
#include "platform/objects/Scene.h"
#include "screens/hud/SpriteBehaviourOverlay.h"
#include "shell/EventNames.h"
#include "shell/flow/PauseSystem.h"
#include "tests/SwapTest.h"
#include "ui/stacks/OverlaySystem.h"

namespace {

using namespace Zephrun;

class RunOverlays : public RunTest {
protected:
    RunOverlays() { StartOn(PlainRoad); }
};

TEST_F(RunOverlays, BankedRingsDoNotStartToCountAfterTheRunHasEnded) {
    PQEventDispatch::GenerateEvent(EventNames::StartBankRings);
    RunFor(0.1);
    Runner().KillPlayer();
    WaitForResults();
    EXPECT_EQ(TakeErrors(), std::vector<std::string>{});
}

TEST_F(RunOverlays, BankedRingsCountUpByTheStagesMultiplier) {
    struct Case {
        int Stage;
        std::string First, Last;
        bool IsCapped;
    };
    // First is the text after 0.4 s, Last the one after 1.6 s. The multiplier follows the stage up
    // to x5: 50 rings become 150 in stage 3, but 250 in both stage 5 and stage 7, where "capped"
    // shows.
    for (const Case& bank : {Case{7, "|50|x5|", "|250|x5|", true},
                             {1, "|50|x1|", "|50|x1|", false},
                             {5, "|50|x4|", "|250|x5|", true},
                             {3, "|50|x2|", "|150|x3|", false}}) {
        SCOPED_TRACE(bank.Stage);
        // The stat takes a difference, not a value: going from stage 7 to stage 1 adds -6.
        PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::Stages, bank.Stage - GetStat(Stat::Stages_Run));
        Score().SetCurrentHeldRings(50);
        PQEventDispatch::GenerateEvent(EventNames::StartBankRings);
        RunFor(0.4);
        EXPECT_TRUE(Shows("存入的金环" + bank.First)) << ScreenText();
        RunFor(1.2);
        EXPECT_TRUE(Shows("存入的金环" + bank.Last)) << ScreenText();
        EXPECT_EQ(IsVisible("capped"), bank.IsCapped);
        RunFor(0.8);
        EXPECT_FALSE(Shows("存入的金环"));
    }
}

TEST_F(RunOverlays, BankedRingsTakeThePlaceOfTheNextRival) {
    RunUntil([] { return IsVisible("gap"); });
    Score().SetCurrentHeldRings(50);
    PQEventDispatch::GenerateEvent(EventNames::StartBankRings);
    RunFor(0.4);
    EXPECT_FALSE(IsVisible("gap"));
    RunFor(2.4);
    EXPECT_TRUE(IsVisible("gap"));
}

TEST_F(RunOverlays, TheCompanionsNoticeIsTintedAnewEachTimeAndClosesItself) {
    auto& page = *Scenes::FindFirst<SpriteBehaviourOverlay>();
    const Image& background = *page.Owner().FindDescendant("background")->Get<Image>();
    const Color authored = background.color;
    page.SetUpRingsBankedOverlay(nullptr, Color::Rgb(0xFF0000), 12);
    OverlaySystem::Instance()->ShowPage(page);
    RunFor(1.5);
    EXPECT_TRUE(Shows("灯灵帮你保住了12个金环！"));

    page.SetUpFreeReviveOverlay(nullptr, Color::Rgb(0x00FF00), 1, 3);
    EXPECT_TRUE(Shows("（1/3）"));
    // The tint has to start from the authored colour. The red one left no green in the background,
    // so tinting that result with green would give black.
    EXPECT_EQ(background.color, Color(0, authored.G, 0, authored.A));
    RunFor(1.2);
    EXPECT_TRUE(page.IsHidden());
}

TEST_F(RunOverlays, NoticesOutlastAPause) {
    Scenes::FindFirst<SpriteBehaviourOverlay>()->SetUpRingsBankedOverlay(nullptr, {}, 12);
    OverlaySystem::Instance()->ShowPage(OverlayPageIdentifier::sprite_ingame_feedback);
    OverlaySystem::Instance()->ShowPage(OverlayPageIdentifier::ingame_combo_protected);
    RunFor(0.5);
    TapAndWait("pause");
    RunFor(3);
    TapAndWait("resume");
    RunUntil([] { return !PauseSystem::IsGamePaused(); });
    // Only time outside the pause may count: 0.5 s before it and 1 s after it make 1.5 s, when
    // both notices still stand. The 3 s spent paused would otherwise have used up their time.
    RunFor(1);
    EXPECT_TRUE(Shows("连击保住了！") && Shows("灯灵帮你保住了12个金环！")) << ScreenText();
    RunFor(1.5);
    EXPECT_FALSE(Shows("连击保住了！") || Shows("灯灵帮你保住了12个金环！")) << ScreenText();
}

using OverlaysInATunnel = SwapTest;

// The banked rings can complete a mission or a live event's goal right before the team swap hides the HUD.
TEST_F(OverlaysInATunnel, TheInfoBarWaitsForTheEndOfTheSwap) {
    StartWithTeam(Fenlo, Velko, Brakka);
    Score().SetCurrentHeldRings(10);
    RunUntil([] { return OverlaySystem::Instance()->IsOpen(OverlayPageIdentifier::ingame_ringsbanked); });
    PQEventDispatch::GenerateEvent(EventNames::ShowEventCompleted, "header", "done");
    RunFor(0.5);
    EXPECT_FALSE(Shows("done"));
    Choose(0);
    WaitFor(SwapState::None);
    // The bar's time must not run out behind the swap: it is still up 3 s after the swap has
    // ended, and gone another 3 s later.
    RunFor(3);
    EXPECT_TRUE(Shows("done"));
    RunFor(3);
    EXPECT_FALSE(Shows("done"));
}

} // namespace
