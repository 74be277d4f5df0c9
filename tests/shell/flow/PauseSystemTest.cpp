#include "shell/flow/PauseSystem.h"

#include "platform/objects/Time.h"
#include "profile/PlayerState.h"
#include "profile/PlayerStateManager.h"
#include "shell/flow/GameFlow.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "tests/RunTest.h"
#include "ui/dialogs/DialogGeneralInformationHelper.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/OverlaySystem.h"

namespace Zephrun {
namespace {

class PauseSystemTest : public RunTest {
protected:
    PauseSystemTest() { StartOn(PlainRoad); }

    static PauseSystem& Pauses() { return *PauseSystem::Instance(); }
    static bool IsPausePageOpen() {
        return MenuSystem::Instance()->CurrentPageID() == MenuPageIdentifier::pause;
    }
    static bool IsCountdownOpen() {
        return OverlaySystem::Instance()->IsOpen(OverlayPageIdentifier::ingame_countdown);
    }

    void Pause() {
        Pauses().RequestPause(true);
        WaitForPages();
    }
    // Runs frames while the player uses another window.
    void RunUnattended(double seconds) {
        for (const double end = Time::Real() + seconds; Time::Real() < end; RunFrame())
            Pauses().PauseUnattendedRun();
    }
    static void OpenMessage() {
        using TextId = LanguageStringIdentifier;
        DialogGeneralInformationHelper::ShowMessage(TextId::SAVE_FAILED_TITLE, TextId::SAVE_FAILED_INFO,
                                                    /*enqueue*/ false);
    }
    void SuspendBriefly() {
        for (const bool isHidden : {true, false}) {
            SetHidden(isHidden);
            RunFrame();
        }
        WaitForPages();
    }
    void BeginNextRun() {
        Runner().KillPlayer();
        WaitForResults();
        BeginRun();
    }

    // In seconds: behind the clouds, over the intro, and after it.
    static constexpr double MomentsOfAStart[] = {0.0, 0.7, 1.3, 2.0, 5.0};
};

TEST_F(PauseSystemTest, TheBackKeyStopsTheRunAndResumesItAfterTheCountdown) {
    Back();
    WaitForPages();
    EXPECT_TRUE(IsPausePageOpen());
    EXPECT_TRUE(Pauses().ShowQuitButton());
    const float distance = Distance();

    Back();
    RunFor(Pauses().UnpauseDuration() - 0.1);
    EXPECT_TRUE(MenuSystem::Instance()->Empty());
    EXPECT_TRUE(IsCountdownOpen() && Pauses().IsPaused());
    EXPECT_EQ(Distance(), distance);
    RunFor(0.3);
    EXPECT_FALSE(Pauses().IsPaused() || Pauses().IsUnpausing());
    EXPECT_GT(Distance(), distance);
}

TEST_F(PauseSystemTest, SuspendingPausesWithoutTheQuitButtonUnlessAPageIsOpen) {
    Pause();
    SuspendBriefly();
    EXPECT_TRUE(Pauses().ShowQuitButton());

    Pauses().RequestUnpause();
    RunFor(1);
    SuspendBriefly();
    RunFor(Pauses().UnpauseDuration());
    EXPECT_TRUE(IsPausePageOpen());
    EXPECT_FALSE(Pauses().ShowQuitButton() || IsCountdownOpen());
    EXPECT_EQ(Time::Scale(), 0);
}

TEST_F(PauseSystemTest, ARunDoesNotResumeForAPlayerWhoHasLeft) {
    Pause();
    Pauses().RequestUnpause();
    RunUnattended(3);
    EXPECT_TRUE(IsPausePageOpen());
    EXPECT_FALSE(Pauses().ShowQuitButton() || IsCountdownOpen());
    EXPECT_EQ(MenuSystem::Instance()->PageCount(), 1);

    const float distance = Distance();
    Back();
    RunFor(3);
    EXPECT_GT(Distance(), distance);
}

TEST_F(PauseSystemTest, QuitIsRefusedDuringACountdownButWorksAfterItWasInterrupted) {
    Pause();
    Pauses().RequestUnpause();
    RunFor(1);
    Pauses().RequestQuit();
    EXPECT_TRUE(GameFlow::RunInProgress());

    Pause();
    Tap("quit");
    EXPECT_FALSE(GameFlow::RunInProgress() || Pauses().IsPaused());
    EXPECT_TRUE(GameFlow::Instance()->HasQuitFromRun());
    EXPECT_EQ(Time::Scale(), 0);
    WaitForResults();
    RunFor(0.5);
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_EQ(MenuSystem::Instance()->PageCount(), 1);

    StartRun();
    EXPECT_FALSE(GameFlow::Instance()->HasQuitFromRun());
}

TEST_F(PauseSystemTest, ASecondResumeDoesNotRestartTimeBehindThePausePage) {
    Pause();
    Pauses().RequestUnpause();
    Pauses().RequestUnpause();
    RunFor(1);
    Pause();
    RunFor(Pauses().UnpauseDuration());
    EXPECT_TRUE(Pauses().IsPaused());
    EXPECT_EQ(Time::Scale(), 0);
}

TEST_F(PauseSystemTest, APauseWhileThePausePageIsClosingOpensItAgain) {
    Pause();
    Pauses().RequestUnpause();
    RunFrame();
    Pauses().RequestPause(true);
    RunFor(1);
    EXPECT_TRUE(IsPausePageOpen());
}

TEST_F(PauseSystemTest, ADialogThatOpensAtAnyMomentOfAResumeLeavesTheRunPaused) {
    for (const double wait : {0.0, 0.1, 0.2, 0.3, 0.5, 1.0, Pauses().UnpauseDuration() + 0.01}) {
        SCOPED_TRACE(wait);
        Pauses().RequestPause(true);
        RunFrame();
        Pauses().RequestUnpause(); // while the pause page is still opening
        RunFor(wait);
        OpenMessage();
        RunFor(3);
        EXPECT_TRUE(IsPausePageOpen());
        EXPECT_TRUE(Pauses().ShowQuitButton());
        EXPECT_FALSE(IsCountdownOpen());
        const float distance = Distance();
        BackAndWait();
        RunFor(Pauses().UnpauseDuration() + 0.5);
        EXPECT_TRUE(DialogSystem::Instance()->Empty() && IsPausePageOpen());
        EXPECT_EQ(Distance(), distance);
        Back();
        RunFor(Pauses().UnpauseDuration() + 0.5);
        EXPECT_FALSE(Pauses().IsPaused());
        EXPECT_GT(Distance(), distance);
    }
}

TEST_F(PauseSystemTest, ADialogThatOpensAtAnyMomentOfTheStartPausesTheRun) {
    for (const double wait : MomentsOfAStart) {
        SCOPED_TRACE(wait);
        BeginNextRun();
        RunFor(wait);
        OpenMessage();
        RunUntil(GameFlow::RunInProgress);
        const float distance = Distance();
        RunFor(5);
        EXPECT_EQ(Distance(), distance);
        BackAndWait();
        EXPECT_TRUE(IsPausePageOpen());
        Back();
        RunUntil([&] { return Distance() > distance; });
    }
}

TEST_F(PauseSystemTest, ARunPausesWhenItIsHiddenAtAnyMomentOfItsResume) {
    for (const double wait : {0.0, 0.05, 0.1, 0.5}) {
        SCOPED_TRACE(wait);
        Pause();
        Pauses().RequestUnpause();
        RunFor(wait);
        SuspendBriefly();
        RunFor(Pauses().UnpauseDuration() + 0.5);
        EXPECT_TRUE(IsPausePageOpen());
        EXPECT_EQ(Time::Scale(), 0);
    }
}

TEST_F(PauseSystemTest, ARunPausesWhenItIsHiddenWhileItsLastDialogCloses) {
    OpenMessage();
    WaitForPages();
    Back();
    SuspendBriefly();
    RunFor(Pauses().UnpauseDuration() + 0.5);
    EXPECT_TRUE(IsPausePageOpen());
    EXPECT_EQ(Time::Scale(), 0);
}

TEST_F(PauseSystemTest, ARunPausesWhenTheMachineSleepsAtAnyMomentOfItsStart) {
    for (const double wait : MomentsOfAStart) {
        SCOPED_TRACE(wait);
        BeginNextRun();
        RunFor(wait);
        PassTime(std::chrono::hours(8));
        RunFor(8);
        EXPECT_TRUE(IsPausePageOpen());
        EXPECT_EQ(Time::Scale(), 0);
    }
}

TEST_F(PauseSystemTest, ARunStartsForAPlayerWhoIsBackInTime) {
    BeginNextRun();
    RunUnattended(0.5);
    RunUntil(GameFlow::RunInProgress);
    RunFor(1);
    EXPECT_FALSE(Pauses().IsPaused());
}

TEST_F(PauseSystemTest, ARunPausesWhenTheMachineHasSlept) {
    const float distance = Distance();
    PassTime(std::chrono::hours(8));
    RunFor(1);
    EXPECT_TRUE(IsPausePageOpen());
    EXPECT_EQ(Distance(), distance);
}

TEST_F(PauseSystemTest, APauseEndsWithARunThatEndsInTheSameFrame) {
    Pauses().RequestPause(true);
    Runner().KillPlayer();
    Pauses().RequestUnpause();
    EXPECT_FALSE(Pauses().IsUnpausing());
    WaitForResults();
    StartRun();
    EXPECT_FALSE(Pauses().IsPaused());
}

TEST_F(PauseSystemTest, AForcedCountdownStopsTimeWithoutPausing) {
    Pauses().ForceUnpauseCountdown();
    RunFor(Pauses().UnpauseDuration() - 0.1);
    EXPECT_EQ(Time::Scale(), 0);
    EXPECT_FALSE(Pauses().IsPaused());
    RunFor(0.2);
    EXPECT_EQ(Time::Scale(), 1);
}

TEST_F(PauseSystemTest, ARunThatHasEndedCanBeNeitherQuitAgainNorPaused) {
    Score().BankRingsAmount(20);
    Pause();
    Pauses().RequestQuit();
    Pauses().RequestQuit();
    Pauses().RequestPause(true);
    WaitForResults();
    EXPECT_EQ(PlayerState::Instance()->Rings, 20);
    EXPECT_FALSE(Pauses().IsPaused());
}

} // namespace
} // namespace Zephrun
