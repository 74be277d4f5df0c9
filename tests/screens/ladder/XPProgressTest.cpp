#include "screens/ladder/XPProgress.h"
#include "core/events/PQEventDispatch.h"
#include "platform/text/Format.h"
#include "profile/PlayerStateManager.h"
#include "profile/PlayerStateWriter.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "screens/ladder/XPProgressManager.h"
#include "tests/GameTest.h"
#include "ui/stacks/MenuSystem.h"

namespace {

using namespace Zephrun;

class XPProgress : public GameTest {
protected:
    XPProgress() {
        // The real page would celebrate the levels that these tests leave waiting.
        ReplaceData("scenes/pages/s_menu_progressLadder.xml",
                    "<page kind='Menu' id='progressLadder' m_menuBar='Full'/>");
        Start();
        TapAndWait("start");
    }

    static XPProgressManager& Progress() { return *XPProgressManager::Instance(); }
    static int32_t ShownXp() { return static_cast<int32_t>(Progress().ProgressBarCurrentExperience()); }
    static void SetXp(int32_t xp) { PlayerStateWriter("Test").PlayerState.SetXP(xp); }
    static int32_t EndOfLevel(int32_t level) { return ProgressLadderManager::GetXpForLevel(level); }
    static void Pause(bool paused) { PQEventDispatch::GenerateEvent(EventNames::OnPauseXP, paused); }
    static PageId CurrentPage() { return MenuSystem::Instance()->CurrentPageID(); }
    static float WidgetWidth() {
        return Scenes::FindAll<Zephrun::XPProgress>().front()->Get<Rectangle>()->Size().x;
    }
};

TEST_F(XPProgress, ClimbsToTheEndOfTheShownLevelAndWaitsThereForTheLadder) {
    SetXp(EndOfLevel(0) / 2);
    RunFor(3);
    EXPECT_EQ(ShownXp(), EndOfLevel(0) / 2);
    EXPECT_FLOAT_EQ(Progress().ProgressBarValue(), 0.5f);
    Photograph("build/menu_bar.png");

    SetXp(EndOfLevel(2));
    for (int frame = 0; frame < 180; ++frame) {
        const float shown = Progress().ProgressBarValue();
        RunFrame();
        EXPECT_GE(Progress().ProgressBarValue(), shown) << "the bar must not flash empty";
    }
    EXPECT_EQ(ShownXp(), EndOfLevel(0));
    EXPECT_TRUE(Progress().LevelUpPending());
    EXPECT_EQ(Progress().ProgressBarValue(), 1);
    EXPECT_TRUE(IsVisible("newLevel"));
    EXPECT_TRUE(ScreenText().ends_with("|4|")) << "the level of the player's real XP";
    Photograph("build/menu_bar_new_level.png");
    TapAndWait("level");
    EXPECT_TRUE(Shows(Format("|{0}/{1}|", EndOfLevel(0), EndOfLevel(3)))) << ScreenText();
    TapAndWait("level");

    // The bar starts again with the next level, and the figures go on.
    PlayerStateWriter("Test").PlayerState.SetProgressLadderAnimatedXPAmount(EndOfLevel(2));
    RunUntil([] { return ShownXp() == EndOfLevel(2); });
    RunFrame();
    EXPECT_EQ(Progress().ProgressBarValue(), 0);
    TapAndWait("level");
    EXPECT_TRUE(Shows(Format("|{0}/{1}|", EndOfLevel(2), EndOfLevel(3)))) << ScreenText();
    TapAndWait("level");

    // The top of the ladder is full, but no level waits there.
    SetXp(ProgressLadderManager::GetMaxXP());
    PlayerStateWriter("Test").PlayerState.SetProgressLadderAnimatedXPAmount(
        ProgressLadderManager::GetMaxXP() - 1);
    RunUntil([] { return ShownXp() == ProgressLadderManager::GetMaxXP(); });
    RunFrame();
    EXPECT_FALSE(Progress().LevelUpPending());
    EXPECT_EQ(Progress().ProgressBarValue(), 1);
}

TEST_F(XPProgress, PausesUntilEveryRequestIsReleased) {
    Pause(false); // without a request
    Pause(true);
    Pause(true);
    Pause(false);
    SetXp(30);
    RunFor(2);
    EXPECT_EQ(ShownXp(), 0);
    Pause(false);
    RunFor(2);
    EXPECT_EQ(ShownXp(), 30);

    Pause(true);
    Pause(true);
    PQEventDispatch::GenerateEvent(EventNames::OnPauseCounterReset);
    SetXp(40);
    RunFor(2);
    EXPECT_EQ(ShownXp(), 40);
}

TEST_F(XPProgress, CutsStoredXpToTheLadderInOneTransaction) {
    {
        PlayerStateWriter writer("Test");
        writer.PlayerState.SetXP(50);
    }
    auto dictionary = PlayerStateDictionary::FromPlayerState(*PlayerState::Instance());
    PlayerStateDataPairArray pairs = PlayerStateDictionary::ToPlayerStateDataDictionary(dictionary);
    for (PlayerStateDataPair& pair : *pairs.m_playerStateData) {
        if (pair.m_k == "XP") pair.m_v = "1000000";
    }
    ASSERT_TRUE(PlayerState::Submit(PlayerStateDictionary::FromPlayerStateDataDictionary(pairs)));
    const PlayerState& profile = *PlayerState::Instance();
    EXPECT_EQ(profile.XP, ProgressLadderManager::GetMaxXP());
    EXPECT_EQ(profile.GlobalMultiplier,
              ProgressLadderManager::GetGlobalMultiplierForLevel(ProgressLadderManager::GetMaxXpLevel()));
    EXPECT_EQ(PlayerStateManager::Instance()->PlayerStateDataTransactions().back().m_transactionName,
              "XP Load Adjusted");
}

TEST_F(XPProgress, OpensTheLadderOnTheWayToTheLandingPage) {
    SetXp(EndOfLevel(0));
    TapAndWait("left");
    EXPECT_FALSE(XPProgressManager::LevelUpShownSinceLastRun());
    BackAndWait();
    EXPECT_EQ(CurrentPage(), MenuPageIdentifier::progressLadder);
    EXPECT_TRUE(XPProgressManager::LevelUpShownSinceLastRun());
}

TEST_F(XPProgress, TheLevelButtonOpensTheLadderAndLeavesIt) {
    const int32_t xp = ProgressLadderManager::GetMaxXP() - 1;
    const int32_t lastLevel = ProgressLadderManager::GetMaxXpLevel();
    {
        PlayerStateWriter writer("Test");
        writer.PlayerState.SetXP(xp);
        writer.PlayerState.SetProgressLadderAnimatedXPAmount(xp);
        writer.PlayerState.AddRings(1234567);
        writer.PlayerState.AddFreeKorrinRings(12480);
    }
    PQEventDispatch::GenerateEvent(EventNames::DebugXPValueTweaked);
    TapAndWait("level");
    EXPECT_EQ(CurrentPage(), MenuPageIdentifier::progressLadder);
    RunFor(1);
    EXPECT_TRUE(Shows(Format("|{0}/{1}|{2}|", xp, xp + 1, lastLevel))) << ScreenText();
    Photograph("build/menu_bar_ladder.png");
    TapAndWait("level");
    EXPECT_EQ(CurrentPage(), MenuPageIdentifier::landing);
    EXPECT_FALSE(IsVisible("xp"));
    EXPECT_TRUE(IsVisible("korrinRings"));
    const float collapsedWidth = WidgetWidth();

    // The menu bar may also be created on the ladder's page.
    Restart();
    MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::progressLadder);
    WaitForPages();
    EXPECT_TRUE(IsVisible("xp"));
    EXPECT_FALSE(IsVisible("korrinRings"));
    EXPECT_GT(WidgetWidth(), 2 * collapsedWidth);
}

TEST_F(XPProgress, WritesAMultiplierAsAFactorAndAsATruncatedPercentage) {
    for (const auto& [multiplier, factor, percentage] :
         {std::tuple(1.0f, "x1", "+0%"), {1.15f, "x1.15", "+14%"}, {1.25f, "x1.25", "+25%"}}) {
        EXPECT_EQ(XPProgressManager::LevelMultiplierAsMultiplierString(multiplier), factor);
        EXPECT_EQ(XPProgressManager::LevelMultiplierAsPercentageString(multiplier), percentage);
    }
}

TEST_F(XPProgress, CostsNoAllocationInAQuietFrame) { EXPECT_EQ(CountAllocations(1), 0); }

} // namespace
