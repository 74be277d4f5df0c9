// The way through the menu tutorial. The test only touches what the hand points at, and makes the moves that
// the prompts of a run ask for.
#include "content/sprites/SpriteInstance.h"
#include "platform/interface/Image.h"
#include "platform/objects/Scene.h"
#include "platform/text/Format.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerStateWriter.h"
#include "profile/SpriteInventory.h"
#include "profile/characters/CharacterUnLocks.h"
#include "profile/missions/Mission.h"
#include "profile/missions/MissionManager.h"
#include "shell/flow/GameFlow.h"
#include "tests/CasualPlayer.h"
#include "tests/GameTest.h"
#include "tests/TutorialPlayer.h"
#include "ui/dialogs/DialogGeneralInformation.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

using namespace Zephrun;

namespace {

using enum FTUEManager::Phase;
using Phase = FTUEManager::Phase;

bool IsDone(Phase phase) { return FTUEManager::IsPhaseComplete(phase); }
bool HasOpenMission() {
    const MissionManager& missions = *MissionManager::Instance();
    return missions.IsFTUEActive() && !missions.GetCurrentMission(/*isChainA*/ true)->IsComplete();
}
bool IsGuided() { return (FTUEManager::ActivePhases() & FTUEManager::MenuPhases) != 0; }

std::string CurrentPlace() {
    const GuiPage* page = DialogSystem::Instance()->CurrentPage();
    if (!page) page = MenuSystem::Instance()->CurrentPage();
    return Format("{0} in {1}", page ? page->Identifier() : "nothing",
                  FTUEManager::ActivePhases() & FTUEManager::MenuPhases);
}

std::ptrdiff_t CountHands() {
    return std::ranges::count_if(Scenes::FindAll<platform::Image>(), [](const auto* image) {
        return image->Owner().Name() == "tutorialTarget" && image->Owner().IsActiveInHierarchy();
    });
}

class MenuTutorialTest : public GameTest {
protected:
    MenuTutorialTest() { SetReviveChoice(ReviveChoice::Leave); }

    void StartAsNewPlayer() {
        PlayTutorial();
        Start();
    }

    // Starts the game on the landing page, with the phases before this one complete.
    void StartAt(Phase phase) {
        Start();
        PlayerStateWriter writer("Setting the test's phase");
        writer.PlayerState.SetActiveFTUEPhases(static_cast<int32_t>(phase));
        writer.PlayerState.SetCompletedFTUEPhases((static_cast<int32_t>(phase) - 1) |
                                                  ~FTUEManager::MenuPhases);
        MissionManager::Instance()->SetFTUEMission(phase > FTUE_Run_With_Sprite ? -1 : 2, writer);
        writer.Dispose();
        TapAndWait("start");
    }

    // Waits for the hand, and touches the place at which it points. Interrupts the player once at each place.
    // The hand leaves questions to the player, who declines here.
    void FollowHand() {
        WaitForPages();
        if (DialogSystem::Instance()->Empty()) RunUntil([] { return CountHands() > 0; }, 20);
        RunFor(0.6);
        if (CountHands() == 0) { // a question, or the game has moved on by itself
            if (!DialogSystem::Instance()->Empty()) Back();
            return;
        }
        EXPECT_EQ(CountHands(), 1) << ScreenText();
        const std::string place = CurrentPlace();
        ASSERT_LT(++m_steps, 200) << place;
        if (m_visited.insert(place).second && m_interrupt) return m_interrupt();
        Tap("tutorialTarget");
    }

    // Stops as soon as the phase is complete, even during a run.
    void PlayTo(Phase phase) {
        while (!IsDone(phase) && !HasFatalFailure()) {
            if (GameFlow::Instance()->RunIniting() || GameFlow::IsRunInProgress()) {
                PlayRun(phase);
                continue;
            }
            SetJunctionInterval(8);
            if (IsGuided()) {
                FollowHand();
            } else { // the next phase opens with a level of the XP ladder
                SetReviveChoice(ReviveChoice::GiveUp);
                CasualPlayer(*this).PlayRun();
                SetReviveChoice(ReviveChoice::Leave);
            }
        }
    }

    bool HasVisited(DialogPageIdentifier dialog) const {
        return std::ranges::any_of(m_visited, [name = platform::EnumName(dialog)](const std::string& place) {
            return place.starts_with(name);
        });
    }

    std::function<void()> m_interrupt;

private:
    void PlayRun(Phase phase) {
        RunUntil([] { return GameFlow::IsRunInProgress(); });
        TutorialPlayer pupil(*this);
        Autopilot pilot(*this);
        while (GameFlow::IsRunInProgress() && !IsDone(phase) && !HasFatalFailure()) {
            if (!DialogSystem::Instance()->Empty())
                FollowHand();
            else if (TutorialPlayer::IsAsked())
                pupil.Step();
            else if (HasOpenMission())
                pilot.Step();
            else
                RunFrame(); // without steering, the run ends soon
        }
    }

    std::set<std::string> m_visited;
    int m_steps = 0;
};

} // namespace

TEST_F(MenuTutorialTest, TheHandLeadsANewPlayerThroughTheWholeTutorial) {
    OfferDailyBonus();
    StartAsNewPlayer();
    PlayTo(FTUE_Inbox_First_Prize);
    // 5 at the start, 25 for the mission, and perhaps 5 for the distance and a few from the road. The
    // tutorial adds nothing.
    const int32_t rings = PlayerState::Instance()->KorrinRings();
    EXPECT_TRUE(rings >= 30 && rings < 40) << rings;
    PlayTo(FTUE_Run_With_Second_Character);
    EXPECT_TRUE(CharacterUnLocks::GetIsUnlocked(Courier::Fenlo));
    EXPECT_FALSE(HasVisited(DialogPageIdentifier::daily_login_bonus));

    PlayTo(FTUE_Run_With_Sprite);
    EXPECT_TRUE(HasVisited(DialogPageIdentifier::daily_login_bonus));
    EXPECT_EQ(SpriteInventory::GetNumSprites(), 1);
    EXPECT_TRUE(SpriteInventory::GetRunningSpriteInSlot(1));
    m_interrupt = [] { EXPECT_FALSE(IsVisible("turbo")); };
    PlayTo(FTUE_Events);
    m_interrupt = nullptr;
    PlayTo(FTUE_TurboCharger);
    while (!DialogSystem::Instance()->Empty() && !HasFatalFailure()) FollowHand();
    EXPECT_TRUE(IsVisible("turbo"));
}

TEST_F(MenuTutorialTest, TheHandHelpsAPlayerWhoGoesElsewhereAndSpendsTheRings) {
    m_interrupt = [this] {
        if (FTUEManager::IsPhaseActive(FTUE_Character_Purchase)) SetPremiumRings(3);
        if (MenuSystem::Instance()->CurrentPageID() == MenuPageIdentifier::landing) TapAndWait("settings");
    };
    StartAsNewPlayer();
    PlayTo(FTUE_Run_With_Second_Character);
}

TEST_F(MenuTutorialTest, TheHandReturnsAfterARestartAnywhere) {
    m_interrupt = [this] { Restart(); };
    StartAsNewPlayer();
    PlayTo(FTUE_Run_With_Sprite);
    EXPECT_EQ(SpriteInventory::GetNumSprites(), 1);
}

TEST_F(MenuTutorialTest, TheHandReturnsAfterTheBackKeyAnywhere) {
    m_interrupt = [this] { BackAndWait(); };
    StartAsNewPlayer();
    PlayTo(FTUE_Run_With_Sprite);
    EXPECT_EQ(SpriteInventory::GetNumSprites(), 1);
}

TEST_F(MenuTutorialTest, TheHandConfirmsMessagesButAnswersNoQuestions) {
    StartAt(FTUE_Sprite_Get_Second_Drop);
    DialogGeneralInformation::DisplayProperties message;
    message.m_negativeButtonEnabled = message.m_closeButtonEnabled = false;
    DialogSystem& dialogs = *DialogSystem::Instance();
    for (const auto& [dialog, data, hands] : {
             std::tuple(DialogPageIdentifier::general_information, Value::Of(message), 1),
             {DialogPageIdentifier::general_information,
              Value::Of(DialogGeneralInformation::DisplayProperties()), 0},
             {DialogPageIdentifier::notification_prompt, Value(), 0},
             {DialogPageIdentifier::currency_shortfall, Value(), 0},
         }) {
        dialogs.ShowPage(dialog, data);
        RunFor(1.5);
        EXPECT_EQ(CountHands(), hands) << CurrentPlace();
        dialogs.CloseCurrentPage();
        WaitForPages();
    }
}

TEST_F(MenuTutorialTest, ASecondRunnerFromAGiftJoinsTheTeam) {
    StartAt(FTUE_Character_Purchase);
    PlayerStateWriter writer("Giving the test's runner");
    writer.PlayerState.SetCharacterUnlocks(0b11); // Velko and Fenlo
    writer.Dispose();
    RunUntil([] { return IsDone(FTUE_Character_Purchase); });
    EXPECT_EQ(PlayerState::Instance()->GetCharacterSlot(0), Courier::Fenlo);
}

TEST_F(MenuTutorialTest, AFullInventoryDoesNotStopTheTutorial) {
    StartAt(FTUE_Sprite_Get_First_Drop);
    PlayerStateWriter writer("Filling the inventory");
    for (int count = 0; count < 8; ++count)
        SpriteInventory::Add(
            SpriteInventory::CreateSpriteInstance(SpriteDefinition::Create(SpriteType::Durable, "penny")),
            writer);
    writer.Dispose();
    PlayTo(FTUE_Run_With_Sprite);
    EXPECT_TRUE(SpriteInventory::GetRunningSpriteInSlot(1));
}

TEST_F(MenuTutorialTest, ALostSpriteIsReplacedBeforeItIsEquipped) {
    StartAt(FTUE_Sprite_Equip_First_sprite);
    PlayTo(FTUE_Sprite_Equip_First_sprite);
    EXPECT_EQ(SpriteInventory::GetNumSprites(), 1);
}

TEST_F(MenuTutorialTest, AUsedUpSpriteIsReplacedOnceAndWithoutTheServer) {
    SetSetting("gameServer.host", "none");
    m_interrupt = [this] { BackAndWait(); };
    StartAt(FTUE_Run_With_Sprite);
    EquipSprite("penny", SpriteType::Consumable);
    PlayTo(FTUE_Sprite_Get_Second_Drop);
    ASSERT_EQ(SpriteInventory::GetNumSprites(), 1);
    EXPECT_EQ(SpriteInventory::GetSprite(0)->Type(), SpriteType::Consumable);
}

TEST_F(MenuTutorialTest, TheEventsStayClosedWithoutTheServer) {
    SetSetting("gameServer.host", "none");
    StartAt(FTUE_Events);
    RunFor(1);
    EXPECT_EQ(CountHands(), 0);
    EXPECT_TRUE(IsVisible("shut"));
    EXPECT_TRUE(Shows("|4级解锁|"));
    Photograph("build/tutorial_closed_events.png");
}
