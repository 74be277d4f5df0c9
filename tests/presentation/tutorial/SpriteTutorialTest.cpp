#include "content/sprites/SpriteInstance.h"
#include "platform/interface/Image.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerStateWriter.h"
#include "profile/SpriteInventory.h"
#include "profile/missions/MissionManager.h"
#include "runner/character/Team.h"
#include "shell/flow/GameFlow.h"
#include "tests/GameTest.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

namespace {

using namespace Zephrun;
using enum FTUEManager::Phase;

// The menu tutorial from the first companion sprite on. The player only presses what the hand points at.
class SpriteTutorial : public GameTest {
protected:
    // What happens to the player at each step.
    enum class Disturbance { None, Restart, BackKey };

    void Begin(FTUEManager::Phase phase) {
        if (!PlayerState::Instance()) Start();
        SetPhase(phase);
        TapAndWait("start");
    }

    // Completes the phases before this one.
    static void SetPhase(FTUEManager::Phase phase) {
        const auto bit = static_cast<int32_t>(phase);
        constexpr auto runTutorials = ~0x3FF;
        PlayerStateWriter writer("Setting the test's phase");
        writer.PlayerState.SetActiveFTUEPhases(bit);
        writer.PlayerState.SetCompletedFTUEPhases((bit - 1) | runTutorials);
        MissionManager::Instance()->SetFTUEMission(phase > FTUE_Run_With_Sprite ? -1 : 2, writer);
        writer.Dispose();
    }

    static void GiveSprite(std::string_view name) {
        PlayerStateWriter writer("Giving the test's sprite");
        SpriteInventory::Add(
            SpriteInventory::CreateSpriteInstance(SpriteDefinition::Create(SpriteType::Durable, name)),
            writer);
        writer.Dispose();
    }

    static bool IsRunStarting() { return GameFlow::Instance()->RunIniting() || GameFlow::IsRunInProgress(); }
    static bool IsDone(FTUEManager::Phase phase) { return FTUEManager::IsPhaseComplete(phase); }
    static bool IsOn(MenuPageIdentifier page) { return MenuSystem::Instance()->CurrentPageID() == page; }

    // On the dialog, or else on the page and the menu bar.
    static int CountHands() {
        const DialogSystem& dialogs = *DialogSystem::Instance();
        const Object* dialog = dialogs.Empty() ? nullptr : &dialogs.CurrentPage()->Owner();
        return static_cast<int>(std::ranges::count_if(Scenes::FindAll<Image>(), [&](const Image* image) {
            return image->Owner().Name() == "tutorialTarget" &&
                   (!dialog || image->Owner().IsInSubtreeOf(*dialog));
        }));
    }

    void Follow() {
        RunUntil([] { return IsVisible("tutorialTarget"); }, 5);
        RunFor(0.5);
        ASSERT_EQ(CountHands(), 1) << ScreenText();
        TapAndWait("tutorialTarget");
        RunFor(0.2);
    }

    // Follows the hand until the phase is complete. Each time the player gets further than before, they are
    // disturbed.
    void FollowUntilDone(FTUEManager::Phase phase, Disturbance disturbance = Disturbance::None) {
        int steps = 0, furthest = 0, total = 0;
        while (!IsDone(phase) && !IsRunStarting()) {
            ASSERT_LT(++total, 60) << ScreenText();
            ASSERT_NO_FATAL_FAILURE(Follow());
            if (disturbance == Disturbance::None || IsRunStarting() || ++steps <= furthest) continue;
            furthest = std::exchange(steps, 0);
            if (disturbance == Disturbance::Restart)
                Restart();
            else
                BackAndWait();
            if (IsOn(MenuPageIdentifier::splash)) TapAndWait("start");
        }
        RunUntil([&] { return IsDone(phase); }, 10);
    }
};

TEST_F(SpriteTutorial, TheHandLeadsToARunWithTheFirstSprite) {
    Begin(FTUE_Sprite_Get_First_Drop);
    for (int step = 0; !IsRunStarting(); ++step) {
        ASSERT_LT(step, 12) << ScreenText();
        RunFor(1);
        Photograph("build/sprite_tutorial_" + ToText(step) + ".png");
        ASSERT_NO_FATAL_FAILURE(Follow());
    }
    RunUntil([] { return GameFlow::IsRunInProgress(); });
    EXPECT_TRUE(IsDone(FTUE_Run_With_Sprite));
    EXPECT_EQ(SpriteInventory::GetNumSprites(), 1);
    EXPECT_TRUE(SpriteInventory::GetRunningSpriteInSlot(1));
}

TEST_F(SpriteTutorial, ItGoesOnAfterARestartAtAnyStep) {
    Begin(FTUE_Sprite_Get_First_Drop);
    ASSERT_NO_FATAL_FAILURE(FollowUntilDone(FTUE_Run_With_Sprite, Disturbance::Restart));
    EXPECT_EQ(SpriteInventory::GetNumSprites(), 1);
}

TEST_F(SpriteTutorial, ItGoesOnAfterTheBackKeyAtAnyStep) {
    Begin(FTUE_Sprite_Get_First_Drop);
    ASSERT_NO_FATAL_FAILURE(FollowUntilDone(FTUE_Run_With_Sprite, Disturbance::BackKey));
    EXPECT_EQ(SpriteInventory::GetNumSprites(), 1);
}

TEST_F(SpriteTutorial, ItGoesOnWithAFullInventory) {
    Start();
    for (int count = 0; count < 8; ++count) GiveSprite("penny");
    Begin(FTUE_Sprite_Get_First_Drop);
    ASSERT_NO_FATAL_FAILURE(FollowUntilDone(FTUE_Run_With_Sprite));
    EXPECT_TRUE(SpriteInventory::GetRunningSpriteInSlot(1));
}

TEST_F(SpriteTutorial, ALostSpriteIsReplacedBeforeItIsEquipped) {
    Begin(FTUE_Sprite_Equip_First_sprite);
    RunFor(1);
    Photograph("build/sprite_tutorial_slot.png");
    ASSERT_NO_FATAL_FAILURE(FollowUntilDone(FTUE_Sprite_Equip_First_sprite));
    EXPECT_EQ(SpriteInventory::GetNumSprites(), 1);
}

TEST_F(SpriteTutorial, AUsedUpSpriteIsReplacedOnce) {
    Start();
    SetPhase(FTUE_Run_With_Sprite);
    EquipSprite("penny", SpriteType::Consumable);
    StartRun();
    Team::RunningCharacter()->MainTrackMovementController().ForceDeath();
    RunUntil([] { return IsOn(MenuPageIdentifier::results); });
    WaitForPages();
    MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::landing, true);
    WaitForPages();
    EXPECT_EQ(SpriteInventory::GetNumSprites(), 0);
    ASSERT_NO_FATAL_FAILURE(FollowUntilDone(FTUE_Sprite_Get_Second_Drop, Disturbance::BackKey));
    ASSERT_EQ(SpriteInventory::GetNumSprites(), 1);
    EXPECT_EQ(SpriteInventory::GetSprite(0)->Type(), SpriteType::Consumable);
}

TEST_F(SpriteTutorial, TheHandLeadsThroughTheEventsToTheTurbo) {
    Begin(FTUE_Events);
    EXPECT_FALSE(IsVisible("turbo"));
    Photograph("build/events_tutorial_0.png");
    ASSERT_NO_FATAL_FAILURE(Follow());
    EXPECT_NE(ScreenText().find("参加活动"), std::string::npos) << ScreenText();
    Photograph("build/events_tutorial_1.png");
    ASSERT_NO_FATAL_FAILURE(Follow());
    EXPECT_TRUE(IsDone(FTUE_Events));
    EXPECT_EQ(CountHands(), 0);

    Restart();
    TapAndWait("start");
    RunUntil([] { return DialogSystem::Instance()->CurrentPageID() == DialogPageIdentifier::turbo_charger; });
    for (int step = 0; !DialogSystem::Instance()->Empty(); ++step) {
        ASSERT_LT(step, 4) << ScreenText();
        RunFor(1);
        Photograph("build/turbo_tutorial_" + ToText(step) + ".png");
        ASSERT_NO_FATAL_FAILURE(Follow());
    }
    EXPECT_TRUE(IsVisible("turbo"));
    EXPECT_EQ(CountHands(), 0);
}

TEST_F(SpriteTutorial, TheSecondSpriteNeedsNoTrustedTime) {
    SetSetting("gameServer.host", "none");
    Begin(FTUE_Sprite_Get_Second_Drop);
    ASSERT_NO_FATAL_FAILURE(FollowUntilDone(FTUE_Sprite_Get_Second_Drop));
    EXPECT_EQ(SpriteInventory::GetNumSprites(), 1);
}

TEST_F(SpriteTutorial, TheEventsStayClosedWithoutTheServer) {
    SetSetting("gameServer.host", "none");
    Begin(FTUE_Events);
    RunFor(1);
    EXPECT_EQ(CountHands(), 0);
    EXPECT_TRUE(IsVisible("shut"));
}

} // namespace
