/*
 * Plays real runs and pauses them by button, by back key or by hiding the game, then checks what
 * the pause page shows and when the run goes on. The fixture starts on a plain road, and its
 * helpers tap buttons by name and run frames until a page or the pause state has changed. Resuming
 * does not take effect at once: a countdown comes first, so a test has to wait for PauseSystem
 * rather than for the page. The event and boss tests at the end use the bare RunTest and start
 * their own runs.
 */
#include "platform/device/Device.h"
#include "platform/interface/Button.h"
#include "profile/PlayerState.h"
#include "profile/PlayerStateWriter.h"
#include "shell/flow/GameFlow.h"
#include "shell/flow/PauseSystem.h"
#include "tests/EventFixtures.h"
#include "tests/RunTest.h"
#include "ui/pause/PauseButton.h"
#include "ui/pause/PauseButtonController.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"
#include "ui/stacks/OverlaySystem.h"

namespace {

using namespace Zephrun;

class PausePage : public RunTest {
protected:
    PausePage() { StartOn(PlainRoad); }

    void Pause() {
        Tap("pause");
        WaitForPages();
    }
    // Returns after the countdown, when the run is moving again, and not as soon as the page
    // closes.
    void Resume() {
        Tap("resume");
        RunUntil([] { return !PauseSystem::IsGamePaused(); });
    }
    // Collects the countdown digits in the order in which they appear. A digit that stays for many
    // frames is added once, because it is compared with the last one collected. A digit that came
    // back later would be added again, as in "3213", and fail the comparison with "321".
    std::string DigitsUntilTheRunResumes() {
        std::string digits;
        RunUntil([&] {
            for (const auto& [name, digit] : {std::pair("three", '3'), {"two", '2'}, {"one", '1'}}) {
                if (IsVisible(name) && !digits.ends_with(digit)) digits += digit;
            }
            return !PauseSystem::IsGamePaused();
        });
        return digits;
    }
    static bool IsOpen(OverlayPageIdentifier page) { return OverlaySystem::Instance()->IsOpen(page); }
    // Needs a visible pause button: FindFirst returns nothing while the buttons are hidden, and
    // the result is used unchecked.
    static bool CanPressPause() { return Scenes::FindFirst<PauseButton>()->Get<Button>()->CanBePressed(); }
};

TEST_F(PausePage, ShowsTheRunBehindItAndNeverTheMenuLandscape) {
    // Taps directly instead of calling Pause(), which would wait through the very frames of the
    // opening that are examined here.
    Tap("pause");
    for (int frame = 0; frame < 30; ++frame) {
        ASSERT_FALSE(IsOpen(OverlayPageIdentifier::menu_background)) << "frame " << frame;
        RunFrame();
    }
    EXPECT_TRUE(IsVisible("resume"));
    EXPECT_FALSE(CanPressPause());
}

TEST_F(PausePage, TheCountdownShowsEachDigitAndClosesWhenTheRunResumes) {
    for (const bool usesBackKey : {false, true}) {
        Pause();
        usesBackKey ? Back() : Tap("resume");
        EXPECT_EQ(DigitsUntilTheRunResumes(), "321");
        // The last digit is still on the screen when the run resumes and has to go within the next
        // 0.2 seconds.
        EXPECT_TRUE(IsVisible("one"));
        RunFor(0.2);
        EXPECT_FALSE(IsVisible("one"));
        EXPECT_TRUE(CanPressPause());
    }
}

TEST_F(PausePage, TheRunWaitsForAllDigitsOnASlowDevice) {
    Pause();
    // At three frames a second a single frame lasts a third of a second, yet no digit may be
    // skipped.
    SetFrameRate(3);
    Tap("resume");
    EXPECT_EQ(DigitsUntilTheRunResumes(), "321");
}

TEST_F(PausePage, TheCountdownTakesThePlaceOfTheMissionsInTheSky) {
    RunUntil([] { return IsVisible("korrinPanel"); });
    Pause();
    Tap("resume");
    RunFor(0.5);
    EXPECT_TRUE(IsVisible("three"));
    EXPECT_FALSE(IsVisible("korrinPanel"));
    // The panel has to come back by itself, and the next line makes sure that it did not do so
    // during the pause.
    RunUntil([] { return IsVisible("korrinPanel"); });
    EXPECT_FALSE(PauseSystem::IsGamePaused());
}

TEST_F(PausePage, OpensOnTheMissionsAndSwitchesToTheSettingsAndBack) {
    // Lists the visible ones among six names, in this fixed order. The event names are included so
    // that their absence from a run without an event is checked too.
    const auto shown = [] {
        std::string names;
        for (const char* name :
             {"move", "eventPanel", "music", "showSettings", "showMissions", "showEvent"}) {
            if (IsVisible(name)) names += name + std::string(" ");
        }
        return names;
    };
    Pause();
    EXPECT_EQ(shown(), "move showSettings ");
    Tap("showSettings");
    EXPECT_EQ(shown(), "music showMissions ");
    Tap("showMissions");
    EXPECT_EQ(shown(), "move showSettings ");

    // Leaves the page while the settings are shown. The next pause must open on the missions again
    // and not on the last view.
    Tap("showSettings");
    Resume();
    Pause();
    EXPECT_EQ(shown(), "move showSettings ");
}

TEST_F(PausePage, RemindsOfAllFourMovesOrOfNone) {
    // Texts on the screen are joined with bars, so this matches the four moves only if they follow
    // each other directly.
    const auto showsAll = [] { return Shows("变换跑道|跳跃|翻滚|使用冲刺|"); };
    Pause();
    EXPECT_TRUE(showsAll()) << ScreenText(); // a new player has one mission
    Resume();
    {
        PlayerStateWriter writer("The tutorial missions are over");
        writer.PlayerState.SetFTUEMission(-1);
    }
    Restart();
    StartRun();
    RunUntil([] { return !Shows("变换跑道"); }); // the HUD also reminds a beginner of it
    Pause();
    EXPECT_TRUE(IsVisible("missionB"));
    // The bars on both sides match a whole label, so a mission whose text merely contains the name
    // of a move does not count.
    for (const char* move : {"|变换跑道|", "|翻滚|"}) EXPECT_FALSE(Shows(move)) << ScreenText();
}

TEST_F(PausePage, TheSwitchesStoreTheVolumesAndShowThemAfterARestart) {
    // The music comes first and the sound second. One tap takes a volume from 1 to 0 or back.
    const auto volumes = [] {
        return std::pair(PlayerState::Instance()->MusicVolume, PlayerState::Instance()->SFXVolume);
    };
    Pause();
    Tap("showSettings");
    Tap("music");
    EXPECT_EQ(volumes(), std::pair(0.0f, 1.0f));

    Restart();
    StartRun();
    Pause();
    EXPECT_EQ(volumes(), std::pair(0.0f, 1.0f));
    Tap("showSettings");
    Tap("music");
    Tap("sound");
    EXPECT_EQ(volumes(), std::pair(1.0f, 0.0f));
}

TEST_F(PausePage, AndTheRunNeedNoNetworkButTheDialogFollowsTheResults) {
    Device::SetReachability(Device::Network::None);
    const float distance = Distance();
    RunFor(1);
    EXPECT_GT(Distance(), distance);
    Pause();
    // Gives a network dialog time to appear during the pause, where it would be wrong. It is due
    // after the results.
    RunFor(1);
    EXPECT_TRUE(DialogSystem::Instance()->Empty());
    Tap("quit");
    WaitForResults();
    EXPECT_EQ(DialogSystem::Instance()->CurrentPageID(), DialogPageIdentifier::network);
    Device::SetReachability(Device::Network::Local);
}

TEST_F(PausePage, OffersQuittingOnlyWhenThePlayerPaused) {
    // Hiding the game pauses the run without the player's doing. The frame after each change lets
    // the game notice it.
    SetHidden(true);
    RunFrame();
    SetHidden(false);
    RunFrame();
    WaitForPages();
    EXPECT_FALSE(IsVisible("quit"));
    Resume();

    Pause();
    Tap("quit");
    WaitForResults();
    EXPECT_TRUE(GameFlow::Instance()->HasQuitFromRun());
    EXPECT_TRUE(IsOpen(OverlayPageIdentifier::menu_background));

    // A run after a quit must start with a working pause button and be able to pause and resume as
    // usual.
    StartRun();
    EXPECT_TRUE(CanPressPause());
    Pause();
    Resume();
}

TEST_F(PausePage, AHiddenPauseButtonFollowsThePauseWhenItIsShownAgain) {
    auto& controller = PauseSystem::Instance()->Owner().Add<PauseButtonController>();
    Pause();
    controller.HidePauseButtons();
    // FindFirst skips inactive objects here, so an empty result means that the button is hidden.
    EXPECT_FALSE(Scenes::FindFirst<PauseButton>());
    controller.ShowPauseButtons();
    EXPECT_FALSE(CanPressPause());
    Resume();
    EXPECT_TRUE(CanPressPause());

    // Now the pause ends while the button is hidden. On its return the button has to take up the
    // present state and not the one in which it was hidden.
    Pause();
    controller.HidePauseButtons();
    Resume();
    controller.ShowPauseButtons();
    EXPECT_TRUE(CanPressPause());
}

using EventPause = RunTest;

// The pause page stays open for a moment after the confirmation has closed.
TEST_F(EventPause, AConfirmedQuitCannotBeTakenBack) {
    Start();
    StartEventRun(MakeEvent());
    Back();
    WaitForPages();
    TapAndWait("quit");
    // Kept in a variable because the button is tested again and again while the pages above and
    // around it close.
    const Ref<Button> resume = Scenes::FindObject("resume")->Get<Button>();
    EXPECT_FALSE(resume->CanBePressed());
    Tap("confirmQuit");
    RunUntil([&] {
        // Checked each time the condition is evaluated, up to the moment the results open, so a
        // single frame in which the player could resume fails the test.
        EXPECT_FALSE(resume->CanBePressed());
        return MenuSystem::Instance()->CurrentPageID() == MenuPageIdentifier::results;
    });
}

using BossPause = RunTest;

// The runner can be steered before the HUD opens.
TEST_F(BossPause, TheBackKeyPausesFromTheFirstMomentOfTheRun) {
    Start();
    StartEventRun(MakeEventWith("boss", "vorbek"));
    // No waiting comes before this key press, so it arrives before the HUD has opened.
    Back();
    EXPECT_TRUE(PauseSystem::IsGamePaused());
    WaitForPages();
    TapAndWait("resume");
    RunUntil([] { return !PauseSystem::IsGamePaused(); });
    EXPECT_TRUE(OverlaySystem::Instance()->IsOpen(OverlayPageIdentifier::ingameHUD));
}

} // namespace
