#include "core/events/PQEventDispatch.h"
#include "platform/data/Resources.h"
#include "platform/drawing/pictures/Picture.h"
#include "platform/objects/Scene.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerStateWriter.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "screens/team/CharacterSelectedInfo.h"
#include "tests/GameTest.h"
#include "ui/dialogs/LevelUpInterstitialDialog.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

namespace {

using namespace Zephrun;

class LevelUpDialog : public GameTest {
protected:
    using Reward = LevelUpInterstitialDialog::IntersititialRewardDisplayInfo;
    using Type = LevelUpInterstitialDialog::InterstitialRewardType;

    LevelUpDialog() {
        Start();
        Tap("start");
        WaitForPages();
    }

    static std::shared_ptr<Picture> PictureOf(std::string_view name) {
        return Resources::Load<Picture>("pictures/" + std::string(name));
    }
    static Reward Runner() {
        return {.type = Type::Character,
                .level = 4,
                .characterName = "布拉卡",
                .characterShortAbility = "震地重拳",
                .characterLongAbility = "冲刺结束时震碎身边的障碍和敌人",
                .characterType = CharacterDefines::Type::Brakka,
                .characterPrizeboxImage = PictureOf("characters/brakka_figure")};
    }
    static Reward Feature(std::string name, MenuPageIdentifier page) {
        return {
            .type = Type::Feature, .level = 2, .characterName = std::move(name), .showMeTargetPage = page};
    }
    static Reward Prize() {
        return {.type = Type::PrizeBox,
                .level = 6,
                .prizeboxText = "金礼盒",
                .characterPrizeboxImage = PictureOf("prizes/gold_box")};
    }
    static Reward Multiplier() {
        return {.type = Type::MultiplierUpgrade, .level = 11, .multiplierText = "x1.5"};
    }
    static Reward Combo(std::string multiplier) {
        return {.type = Type::Combo,
                .level = 8,
                .multiplierText = std::move(multiplier),
                .prizeboxText = "银礼盒",
                .characterPrizeboxImage = PictureOf("prizes/silver_box")};
    }

    void Announce(std::initializer_list<Reward> rewards) {
        for (const Reward& reward : rewards)
            ProgressLadderManager::Instance()->AddInterstitialListDebug(reward);
        ProgressLadderManager::Instance()->ShowRewardInterstitials();
        WaitForPages();
    }
    static PageId CurrentMenu() { return MenuSystem::Instance()->CurrentPageID(); }
};

TEST_F(LevelUpDialog, QueuedRewardsAreShownOneAfterAnother) {
    Announce({Prize(), Runner(), Feature("Sprites", MenuPageIdentifier::sprite_select)});
    for (const char* texts :
         {"|金礼盒|奖励已经送到信箱|好的|升级！|7|",
          "|布拉卡|现在可以邀请这位信使了！|震地重拳|冲刺结束时震碎身边的障碍和敌人|好的|去看看|升级！|5|",
          "|灯灵开放了！|带上灯灵，奔跑时会得到它们的帮助。|好的|去看看|升级！|3|"}) {
        EXPECT_TRUE(Shows(texts)) << ScreenText();
        Back();
        WaitForPages();
    }
    EXPECT_TRUE(DialogSystem::Instance()->Empty());
    EXPECT_EQ(CurrentMenu(), MenuPageIdentifier::landing);
}

TEST_F(LevelUpDialog, ADialogThatWasCoveredAnnouncesTheSameRewardAgain) {
    Announce({Multiplier(), Runner(), Feature("Sprites", MenuPageIdentifier::sprite_select)});
    for (const char* text : {"|x1.5|", "|布拉卡|", "|灯灵开放了！|"}) {
        EXPECT_TRUE(Shows(text)) << ScreenText();
        DialogSystem::Instance()->ShowPage(DialogPageIdentifier::character_select_info);
        WaitForPages();
        EXPECT_FALSE(Shows(text));
        EXPECT_EQ(DialogSystem::Instance()->CurrentPageID(), DialogPageIdentifier::character_select_info);
        BackAndWait();
        EXPECT_TRUE(Shows(text)) << ScreenText();
        BackAndWait();
        if (CurrentMenu() == MenuPageIdentifier::multiplierup) BackAndWait();
    }
    EXPECT_TRUE(DialogSystem::Instance()->Empty());
}

TEST_F(LevelUpDialog, TapsOnTheSamePlaceCloseEveryAnnouncement) {
    Announce({Prize(), Runner(), Feature("Sprites", MenuPageIdentifier::sprite_select)});
    RunFor(1);
    const auto buttons = VisibleButtons();
    const glm::vec2 place = std::ranges::find(buttons, "ok", &VisibleButton::Name)->Center;
    for (int announcement = 0; announcement < 3; ++announcement) {
        EXPECT_FALSE(DialogSystem::Instance()->Empty());
        RunFor(0.5); // until the player has seen the announcement
        TapAt(place);
        WaitForPages();
    }
    EXPECT_TRUE(DialogSystem::Instance()->Empty());
    EXPECT_EQ(CurrentMenu(), MenuPageIdentifier::landing);
}

TEST_F(LevelUpDialog, NoAnnouncementIsLostIfTheNetworkIsLostNearTheNewMultiplier) {
    DialogSystem& dialogs = *DialogSystem::Instance();
    for (const double delay : {0.0, 0.05, 0.1, 0.15, 0.2, 0.25, 0.3}) {
        Announce({Multiplier(), Runner()});
        BackAndWait();
        ASSERT_EQ(CurrentMenu(), MenuPageIdentifier::multiplierup);
        Back();
        RunFor(delay);
        dialogs.ShowPage(DialogPageIdentifier::network);
        const auto closeNetworkDialog = [&] {
            WaitForPages();
            if (dialogs.CurrentPageID() == DialogPageIdentifier::network) dialogs.CloseCurrentPage();
            WaitForPages();
        };
        closeNetworkDialog();
        EXPECT_TRUE(Shows("|布拉卡|")) << delay;
        Back();
        closeNetworkDialog(); // it waits if the announcement was already opening
        EXPECT_TRUE(dialogs.Empty()) << delay;
    }
}

TEST_F(LevelUpDialog, ShowMeOpensTheNewFeature) {
    const int pages = MenuSystem::Instance()->PageCount();
    Announce({Feature("Sprites", MenuPageIdentifier::sprite_select)});
    Tap("ok");
    WaitForPages();
    EXPECT_EQ(CurrentMenu(), MenuPageIdentifier::sprite_select);
    EXPECT_EQ(MenuSystem::Instance()->PageCount(), pages); // it replaces the landing page
}

TEST_F(LevelUpDialog, ShowMeOpensTheDetailsOfTheNewRunnerBeforeTheNextReward) {
    {
        PlayerStateWriter writer("Test");
        FTUEManager::ActivatePhases(static_cast<int32_t>(FTUEManager::Phase::FTUE_Events), writer);
    }
    Announce({Runner(), Feature("Events", MenuPageIdentifier::landing)});
    Tap("ok");
    WaitForPages();
    EXPECT_EQ(CurrentMenu(), MenuPageIdentifier::characterselect);
    EXPECT_EQ(DialogSystem::Instance()->CurrentPageID(), DialogPageIdentifier::character_select_info);
    EXPECT_EQ(CharacterSelectedInfo::Type(), CharacterDefines::Type::Brakka);
    EXPECT_FALSE(IsVisible("tutorialTarget")) << "the hand must not send the player away again";
}

TEST_F(LevelUpDialog, ARewardIsAnnouncedWhileTheDialogOfAnotherCloses) {
    Announce({Feature("Sprites", MenuPageIdentifier::sprite_select)});
    DialogSystem::Instance()->CloseCurrentPage();
    Announce({Prize()});
    EXPECT_TRUE(Shows("|金礼盒|")) << ScreenText();
    Tap("ok");
    WaitForPages();
    EXPECT_EQ(CurrentMenu(), MenuPageIdentifier::landing) << "the button belonged to the feature";
}

TEST_F(LevelUpDialog, ClosingANewMultiplierComparesItWithTheOldOne) {
    {
        PlayerStateWriter writer("test");
        // The start of level 5, counted from 0.
        writer.PlayerState.SetProgressLadderAnimatedXPAmount(ProgressLadderManager::GetXpForLevel(4));
    }
    for (const Reward& reward : {Combo(""), Combo("x1.2"), Multiplier()}) {
        Announce({reward});
        Back();
        WaitForPages();
        if (!reward.multiplierText.empty()) {
            EXPECT_EQ(CurrentMenu(), MenuPageIdentifier::multiplierup);
            EXPECT_TRUE(Shows("你的得分倍率|x1.1|x1.2|")) << ScreenText();
            RunFor(5);
            EXPECT_EQ(CurrentMenu(), MenuPageIdentifier::multiplierup) << "it stays until the player leaves";
            TapAndWait("continue");
        }
        EXPECT_EQ(CurrentMenu(), MenuPageIdentifier::landing);
    }
}

// A player who has not seen the features yet gains the whole ladder in one run.
TEST_F(LevelUpDialog, NoAnnouncementCoversThePageOfANewMultiplier) {
    using Ladder = ProgressLadderManager;
    const PlayerState& profile = *PlayerState::Instance();
    {
        using enum FTUEManager::Phase;
        PlayerStateWriter writer("The test's XP");
        writer.PlayerState.SetCompletedFTUEPhases(
            ~(static_cast<int32_t>(FTUE_Sprite_Get_First_Drop) | static_cast<int32_t>(FTUE_Events)));
        writer.PlayerState.SetXP(Ladder::GetMaxXP());
        writer.Dispose();
    }
    PQEventDispatch::GenerateEvent(EventNames::PlayerStateLoadComplete, profile);
    int multipliers = 0;
    for (int level = 1; level <= Ladder::GetMaxXpLevel(); ++level)
        multipliers +=
            Ladder::GetGlobalMultiplierForLevel(level) > Ladder::GetGlobalMultiplierForLevel(level - 1);

    MenuSystem& menus = *MenuSystem::Instance();
    menus.MoveToPage(MenuPageIdentifier::progressLadder);
    int pages = 0;
    RunUntil(
        [&] {
            const bool isOnPage = CurrentMenu() == MenuPageIdentifier::multiplierup;
            if (DialogSystem::Instance()->IsOpen()) {
                EXPECT_FALSE(isOnPage) << ScreenText();
                Back();
            }
            if (!menus.IsOpen() || !DialogSystem::Instance()->Empty()) return false;
            if (isOnPage) {
                ++pages;
                Back();
            }
            return CurrentMenu() == MenuPageIdentifier::progressLadder &&
                   profile.ProgressLadderAnimatedXPAmount == profile.XP;
        },
        300);
    EXPECT_EQ(pages, multipliers);
}

} // namespace
