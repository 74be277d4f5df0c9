#include "screens/ladder/ProgressLadder.h"

#include "core/events/PQEventDispatch.h"
#include "platform/interface/CanvasGroup.h"
#include "platform/interface/Rectangle.h"
#include "platform/text/Format.h"
#include "platform/window/Screen.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerStateManager.h"
#include "profile/PlayerStateWriter.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "screens/ladder/ProgressLadderDisplayItem.h"
#include "tests/GameTest.h"
#include "tests/SoundLog.h"
#include "ui/loading/GuiPageRegistry.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

namespace {

using namespace Zephrun;

class LadderPage : public GameTest {
protected:
    LadderPage() {
        Start();
        TapAndWait("start");
    }

    static const PlayerState& Profile() { return *PlayerState::Instance(); }
    static ProgressLadder& Ladder() {
        GuiPage* page = GuiPageRegistry::Instance()->GetGuiPageIfLoaded(MenuPageIdentifier::progressLadder);
        return *page->Get<ProgressLadder>();
    }
    // The XP at which a level starts.
    static int StartOf(int level) {
        return ProgressLadderManager::Instance()->ProgressLadderItemList().at(level).m_levelXpMin;
    }
    static void SetXp(int shown, int earned) {
        PlayerStateWriter writer("The test's XP");
        writer.PlayerState.SetXP(earned);
        writer.PlayerState.SetProgressLadderAnimatedXPAmount(shown);
        writer.Dispose();
    }
    void OpenPage() {
        MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::progressLadder);
        WaitForPages();
    }

    // One letter per level: complete, active or not started.
    static std::string States() {
        std::string states;
        for (int level = 0; const auto* row = Ladder().GetDisplayItemForLevel(level); ++level)
            states += "CAN"[static_cast<int>(row->DisplayState())];
        return states;
    }
    static std::string StatesAt(int level) {
        const auto last = static_cast<int>(ProgressLadderManager::GetMaxXpLevel());
        if (level == last) return std::string(last + 1, 'C');
        return std::string(level, 'C') + "A" + std::string(last - level, 'N');
    }
    static bool CanUseMenuBar() {
        const GuiPage* bar = GuiPageRegistry::Instance()->GetGuiPageIfLoaded(OverlayPageIdentifier::info);
        return CanvasModifier::TakesInput(bar->Owner());
    }
    static bool IsOn(MenuPageIdentifier page) {
        const MenuSystem& menus = *MenuSystem::Instance();
        return menus.IsOpen() && menus.CurrentPageID() == page && DialogSystem::Instance()->Empty();
    }
    // Closes the dialogs that announce rewards, and the page that compares the multipliers after some of
    // them.
    static void CloseAnnouncements() {
        if (DialogSystem::Instance()->IsOpen()) DialogSystem::Instance()->CloseCurrentPage();
        if (IsOn(MenuPageIdentifier::multiplierup)) MenuSystem::Instance()->MoveToPreviousPage();
    }
    // Runs until the animation has ended and the menu bar can be used again.
    void FinishAnimation() {
        RunUntil(
            [&] {
                CloseAnnouncements();
                return IsOn(MenuPageIdentifier::progressLadder) && CanUseMenuBar() &&
                       Profile().ProgressLadderAnimatedXPAmount == Profile().XP;
            },
            120);
    }
    void LeaveToLandingPage() {
        RunUntil([&] {
            CloseAnnouncements();
            if (IsOn(MenuPageIdentifier::progressLadder)) Back();
            return IsOn(MenuPageIdentifier::landing);
        });
    }
    // Everything that the levels have paid so far.
    static std::string Rewards() {
        std::string rewards;
        for (const auto& item : Profile().LocalInboxItems) rewards += item.ProductId + " ";
        return rewards + ToText(Profile().GlobalMultiplier);
    }
};

TEST_F(LadderPage, ShowsWhereThePlayerStandsAndPaysNothing) {
    const int last = ProgressLadderManager::GetMaxXpLevel();
    const std::string rewards = Rewards();
    for (const int level : {0, 8, last}) {
        SetXp(StartOf(level), StartOf(level));
        const PlayerStateDictionary before = PlayerStateManager::Instance()->CurrentDictionary();
        SoundLog sounds;
        OpenPage();
        RunFor(2);
        EXPECT_EQ(States(), StatesAt(level));
        EXPECT_TRUE(CanUseMenuBar());
        EXPECT_TRUE(sounds.Take("sounds/interface/ladder_").empty());
        EXPECT_TRUE(IsVisible("number"));
        EXPECT_TRUE(Ladder().GetDisplayItemForLevel(level)->Owner().IsActive());
        EXPECT_EQ(PlayerStateManager::Instance()->CurrentDictionary(), before);
        BackAndWait();
    }
    EXPECT_EQ(Rewards(), rewards);
}

TEST_F(LadderPage, AGainOfSeveralLevelsPaysEachOnce) {
    SetXp(StartOf(4) + 5, StartOf(7) + 20);
    SoundLog sounds;
    OpenPage();
    EXPECT_FALSE(CanUseMenuBar());
    FinishAnimation();
    RunFor(1);
    EXPECT_TRUE(CanUseMenuBar());
    EXPECT_EQ(States(), StatesAt(7));
    const SoundLog::Names played = sounds.Take("sounds/interface/ladder_");
    EXPECT_EQ(std::ranges::count(played, "level"), 3);
    EXPECT_EQ(std::ranges::count(played, "reward"), 3);
    const std::string rewards = Rewards();

    BackAndWait();
    OpenPage();
    RunFor(3);
    EXPECT_EQ(Rewards(), rewards);
    EXPECT_TRUE(sounds.Take("sounds/interface/ladder_").empty());
}

// Whenever the page is left or the game is killed, the next visit pays what is missing, and no more.
TEST_F(LadderPage, LeavingTheAnimationNeitherLosesNorRepeatsAReward) {
    const int start = StartOf(4) + 5, end = StartOf(6) + 20;
    const auto gain = [&](auto play) {
        const std::size_t before = Profile().LocalInboxItems.size();
        SetXp(start, end);
        OpenPage();
        play();
        FinishAnimation();
        BackAndWait();
        return Profile().LocalInboxItems.size() - before;
    };
    const std::size_t expected = gain([] {});
    EXPECT_GT(expected, 0);
    for (const double seconds : {0.5, 1.5, 2.2, 3.0, 3.8, 5.0}) {
        const auto play = [&] {
            RunFor(seconds);
            RestartAfterKill();
            TapAndWait("start");
            OpenPage();
            RunFor(seconds);
            LeaveToLandingPage();
            EXPECT_TRUE(CanUseMenuBar());
            OpenPage();
        };
        EXPECT_EQ(gain(play), expected) << seconds;
    }
}

TEST_F(LadderPage, ReachesTheEndEvenWithMoreXpThanTheLadderSpans) {
    const int last = ProgressLadderManager::GetMaxXpLevel();
    SetXp(StartOf(last) - 1, StartOf(last));
    {
        PlayerStateWriter writer("XP of a longer ladder");
        writer.PlayerState.SetXP(StartOf(last) + 500);
        writer.Dispose();
    }
    OpenPage();
    RunUntil([&] {
        CloseAnnouncements();
        return IsOn(MenuPageIdentifier::progressLadder) && CanUseMenuBar();
    });
    EXPECT_EQ(States(), StatesAt(last));
    EXPECT_EQ(Profile().ProgressLadderAnimatedXPAmount, StartOf(last));
}

TEST_F(LadderPage, AProfileDownloadDuringTheAnimationNeitherLosesNorRepeatsAReward) {
    const int start = StartOf(4) + 5, end = StartOf(6) + 20;
    SetXp(start, end);
    OpenPage();
    for (int i = 0; i < 12; ++i) {
        RunFor(0.3 * i);
        PQEventDispatch::GenerateEvent(EventNames::PlayerStateLoadComplete, Profile());
        CloseAnnouncements();
    }
    FinishAnimation();
    EXPECT_EQ(States(), StatesAt(6));
    EXPECT_EQ(Rewards(), "GoldBox SilverBox 1.2");
}

TEST_F(LadderPage, ALevelUpThatWasCutShortLeavesNoTrace) {
    SetXp(StartOf(6) - 5, StartOf(6) + 5);
    const auto looksReached = [] {
        return Ladder().GetDisplayItemForLevel(6)->Owner().FindDescendant("reached")->IsActive();
    };
    OpenPage();
    RunUntil(looksReached);
    BackAndWait();
    OpenPage();
    EXPECT_FALSE(looksReached());
}

TEST_F(LadderPage, ANewFeatureCanBeVisitedFromItsAnnouncement) {
    {
        PlayerStateWriter writer("A player whose tutorial has not opened the sprites");
        writer.PlayerState.SetCompletedFTUEPhases(
            ~static_cast<int32_t>(FTUEManager::Phase::FTUE_Sprite_Get_First_Drop));
    }
    PQEventDispatch::GenerateEvent(EventNames::PlayerStateLoadComplete, Profile());
    SetXp(StartOf(2) - 5, StartOf(2) + 5);
    OpenPage();
    RunUntil([&] {
        if (DialogSystem::Instance()->IsOpen()) Tap("ok");
        return IsOn(MenuPageIdentifier::sprite_select);
    });
    EXPECT_TRUE(CanUseMenuBar());
    BackAndWait();
    EXPECT_TRUE(IsOn(MenuPageIdentifier::landing));
}

TEST_F(LadderPage, ATapLeadsStraightToTheNextReward) {
    SetXp(StartOf(5) - 5, StartOf(6) + 5);
    OpenPage();
    for (const int level : {5, 6}) {
        WaitForPages();
        TapAt(Screen::Size() / 2);
        RunUntil([] { return DialogSystem::Instance()->IsOpen(); }, 1);
        EXPECT_EQ(ProgressLadderManager::GetLevelForXp(Profile().ProgressLadderAnimatedXPAmount), level);
        RunUntil([] {
            CloseAnnouncements();
            return IsOn(MenuPageIdentifier::progressLadder);
        });
    }
}

TEST_F(LadderPage, StaysAfterANewLevelUntilThePlayerLeaves) {
    TapAndWait("left");
    SetXp(StartOf(5) - 5, StartOf(5) + 5);
    BackAndWait();
    FinishAnimation();
    RunFor(5);
    EXPECT_TRUE(IsOn(MenuPageIdentifier::progressLadder));
}

TEST_F(LadderPage, WaitsWhileADialogIsOpen) {
    SetXp(StartOf(5), StartOf(6) - 1);
    OpenPage();
    RunFor(1.2);
    DialogSystem::Instance()->ShowPage(DialogPageIdentifier::sprite_slot);
    WaitForPages();
    RunFor(3);
    EXPECT_EQ(Profile().ProgressLadderAnimatedXPAmount, StartOf(5));
    DialogSystem::Instance()->CloseAllPages();
    FinishAnimation();
}

TEST_F(LadderPage, AQuietFrameAllocatesNothing) {
    SetXp(StartOf(8) + 10, StartOf(8) + 10);
    OpenPage();
    RunUntil([] { return !PlayerStateManager::Instance()->HasTransactionsPending(); });
    EXPECT_EQ(CountAllocations(2), 0);
}

} // namespace
