// The way through the menu tutorial. The test only touches what the hand points at, and makes the moves that
// the prompts of a run ask for.
#include "content/sprites/SpriteInstance.h"
#include "platform/interface/Canvas.h"
#include "platform/interface/Image.h"
#include "platform/interface/Rectangle.h"
#include "platform/objects/Scene.h"
#include "profile/PlayerStateWriter.h"
#include "profile/PlayerStats.h"
#include "profile/SpriteInventory.h"
#include "profile/characters/CharacterUnLocks.h"
#include "profile/inbox/InboxManager.h"
#include "profile/missions/MissionManager.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "tests/GameTest.h"
#include "tests/GuidedPlayer.h"
#include "ui/dialogs/DialogGeneralInformation.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

using namespace Zephrun;

namespace {

using enum FTUEManager::Phase;
using Phase = FTUEManager::Phase;

class MenuTutorialTest : public GameTest {
protected:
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

    static void GiveSprites(int count) {
        PlayerStateWriter writer("Filling the inventory");
        const auto sprite = SpriteDefinition::Create(SpriteType::Durable, "penny");
        while (count-- > 0) SpriteInventory::Add(SpriteInventory::CreateSpriteInstance(sprite), writer);
        writer.Dispose();
    }

    // Watches the hand for one of its movements.
    void ExpectHandAboveTheLowerEdge() {
        for (int frame = 0; frame < 60; ++frame) {
            RunFrame();
            for (const auto* image : Scenes::FindAll<platform::Image>()) {
                if (image->Owner().Name() != "hand" || !image->Owner().IsActiveInHierarchy()) continue;
                const auto* canvas = image->Owner().GetInAncestors<platform::Canvas>();
                const auto lowerEdge = [](const platform::Component* component) {
                    return component->Get<platform::Rectangle>()->WorldCorners()[0].y;
                };
                ASSERT_GE(lowerEdge(image), lowerEdge(canvas)) << ScreenText();
            }
        }
    }

    GuidedPlayer m_player{*this};
};

} // namespace

TEST_F(MenuTutorialTest, TheHandLeadsANewPlayerThroughTheWholeTutorial) {
    OfferDailyBonus();
    OfferEvents();
    StartAsNewPlayer();
    m_player.SetInterrupt([this] { ExpectHandAboveTheLowerEdge(); });
    m_player.PlayTo(FTUE_Inbox_First_Prize);
    m_player.SetInterrupt(nullptr);
    // Besides those from the road: 5 at the start, 25 for the mission, and perhaps 5 for the distance. The
    // tutorial adds nothing.
    const int64_t rings = PlayerState::Instance()->KorrinRings() -
                          PlayerStats::GetStat(PlayerStats::Stat::KRRCollected_TotalProfile);
    EXPECT_TRUE(rings == 30 || rings == 35) << rings;
    m_player.PlayTo(FTUE_Run_With_Second_Character);
    EXPECT_TRUE(CharacterUnLocks::GetIsUnlocked(Courier::Fenlo));
    EXPECT_FALSE(m_player.HasVisited(DialogPageIdentifier::daily_login_bonus));

    m_player.PlayTo(FTUE_Run_With_Sprite);
    EXPECT_TRUE(m_player.HasVisited(DialogPageIdentifier::daily_login_bonus));
    EXPECT_EQ(SpriteInventory::GetNumSprites(), 1);
    EXPECT_TRUE(SpriteInventory::GetRunningSpriteInSlot(1));
    m_player.SetInterrupt([] { EXPECT_FALSE(IsVisible("turbo")); });
    m_player.PlayTo(FTUE_Events);
    m_player.SetInterrupt(nullptr);
    m_player.PlayTo(FTUE_TurboCharger);
    while (!DialogSystem::Instance()->Empty()) m_player.FollowHand();
    EXPECT_TRUE(IsVisible("turbo"));
}

TEST_F(MenuTutorialTest, TheHandHelpsAPlayerWhoGoesElsewhereAndSpendsTheRings) {
    m_player.SetInterrupt([this] {
        if (FTUEManager::IsPhaseActive(FTUE_Character_Purchase)) SetPremiumRings(3);
        if (MenuSystem::Instance()->CurrentPageID() == MenuPageIdentifier::landing) TapAndWait("settings");
    });
    StartAsNewPlayer();
    m_player.PlayTo(FTUE_Run_With_Second_Character);
}

TEST_F(MenuTutorialTest, TheHandReturnsAfterARestartAnywhere) {
    m_player.SetInterrupt([this] { Restart(); });
    StartAsNewPlayer();
    m_player.PlayTo(FTUE_Run_With_Sprite);
    EXPECT_EQ(SpriteInventory::GetNumSprites(), 1);
}

TEST_F(MenuTutorialTest, TheHandReturnsAfterTheBackKeyAnywhere) {
    m_player.SetInterrupt([this] { BackAndWait(); });
    StartAsNewPlayer();
    m_player.PlayTo(FTUE_Run_With_Sprite);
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
             {DialogPageIdentifier::facebook_login_confirm, Value(), 1},
             {DialogPageIdentifier::notification_prompt, Value(), 0},
             {DialogPageIdentifier::currency_shortfall, Value(), 0},
         }) {
        dialogs.ShowPage(dialog, data);
        RunFor(1.5);
        EXPECT_EQ(GuidedPlayer::CountHands(), hands) << ScreenText();
        dialogs.CloseCurrentPage();
        WaitForPages();
    }
}

TEST_F(MenuTutorialTest, TheHandLeavesTheInboxAfterAllPrizesAreClaimed) {
    using enum LanguageStringIdentifier;
    StartAt(FTUE_Run_With_Second_Character);
    for (int i = 0; i < 8; ++i) // more than fit on the screen
        InboxManager::AddItem(INBOX_DEFAULT_TITLE, INBOX_DEFAULT_MESSAGE, "GoldRing", 50);
    TapAndWait("inbox");
    for (int left = 8; left > 0; --left) {
        EXPECT_EQ(InboxManager::NumItems(), left);
        m_player.FollowHand();
    }
    EXPECT_EQ(InboxManager::NumItems(), 0);
    m_player.FollowHand();
    WaitForPages();
    EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::landing);
}

TEST_F(MenuTutorialTest, ASecondRunnerFromAGiftJoinsTheTeam) {
    StartAt(FTUE_Character_Purchase);
    PlayerStateWriter writer("Giving the test's runner");
    writer.PlayerState.SetCharacterUnlocks(0b11); // Velko and Fenlo
    writer.Dispose();
    RunUntil([] { return FTUEManager::IsPhaseComplete(FTUE_Character_Purchase); });
    EXPECT_EQ(PlayerState::Instance()->GetCharacterSlot(0), Courier::Fenlo);
}

TEST_F(MenuTutorialTest, AFullInventoryDoesNotStopTheTutorial) {
    StartAt(FTUE_Sprite_Get_First_Drop);
    GiveSprites(8);
    m_player.PlayTo(FTUE_Run_With_Sprite);
    EXPECT_TRUE(SpriteInventory::GetRunningSpriteInSlot(1));
}

TEST_F(MenuTutorialTest, TheSpriteLessonNamesEachStepWithoutCoveringTheSprite) {
    StartAt(FTUE_Sprite_Equip_First_sprite);
    GiveSprites(8);
    TapAndWait("sprites");
    RunFor(1);
    EXPECT_TRUE(Shows("|先点一下灯灵！|"));
    Scenes::FindObject("grid")->Children()[7]->FindDescendant("lantern")->SetName("last sprite");
    Tap("last sprite");
    RunFor(1);
    EXPECT_TRUE(Shows("|点“上场”，带它去奔跑！|"));
    const auto corners = [](std::string_view name) {
        for (const auto* image : Scenes::FindAll<platform::Image>()) {
            if (image->Name() == name && image->Owner().IsActiveInHierarchy())
                return image->Get<platform::Rectangle>()->WorldCorners();
        }
        throw platform::Error("Not visible: " + std::string(name));
    };
    EXPECT_LT(corners("balloon")[1].y, corners("equip")[0].y);
}

TEST_F(MenuTutorialTest, ALostSpriteIsReplacedBeforeItIsEquipped) {
    StartAt(FTUE_Sprite_Equip_First_sprite);
    m_player.PlayTo(FTUE_Sprite_Equip_First_sprite);
    EXPECT_EQ(SpriteInventory::GetNumSprites(), 1);
}

TEST_F(MenuTutorialTest, AUsedUpSpriteIsReplacedOnceAndWithoutTheServer) {
    SetSetting("gameServer.host", "none");
    m_player.SetInterrupt([this] { BackAndWait(); });
    StartAt(FTUE_Run_With_Sprite);
    EquipSprite("penny", SpriteType::Consumable);
    m_player.PlayTo(FTUE_Sprite_Get_Second_Drop);
    ASSERT_EQ(SpriteInventory::GetNumSprites(), 1);
    EXPECT_EQ(SpriteInventory::GetSprite(0)->Type(), SpriteType::Consumable);
}

TEST_F(MenuTutorialTest, TheEventsStayClosedWithoutTheServer) {
    SetSetting("gameServer.host", "none");
    StartAt(FTUE_Events);
    RunFor(1);
    EXPECT_EQ(GuidedPlayer::CountHands(), 0);
    EXPECT_TRUE(IsVisible("shut"));
    EXPECT_TRUE(Shows("|没有网络|")) << "the player has the level";
    Photograph("build/tutorial_closed_events.png");
}
