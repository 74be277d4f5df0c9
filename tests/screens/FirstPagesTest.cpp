#include "core/save/PQPropertyStore.h"
#include "platform/device/Device.h"
#include "platform/files/Files.h"
#include "platform/input/Input.h"
#include "platform/interface/CanvasGroup.h"
#include "platform/interface/Rectangle.h"
#include "platform/objects/Random.h"
#include "screens/landing/MenuHud.h"
#include "screens/team/CharacterSelectPage.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "tests/BlockedSave.h"
#include "tests/GameTest.h"
#include "ui/commands/OpenPreviousMenuPage.h"
#include "ui/dialogs/DialogGeneralInformationHelper.h"
#include "ui/dialogs/DialogShade.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"
#include "ui/stacks/OverlaySystem.h"

#include <set>

namespace {

using namespace Zephrun;

class FirstPages : public GameTest {
protected:
    FirstPages() { Start(); }
};

TEST_F(FirstPages, TheSplashLeadsToTheLandingPageAndTheBackKeyToTheExitDialog) {
    EXPECT_EQ(ScreenText(), "开始|");
    TapAndWait("start");
    EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::landing);
    EXPECT_EQ(ScreenText(), "维可|信使|商店|设置|成就|排行榜|灯灵|活动|活动|4级解锁|旋风加成|跑任务|"
                            "单局奔跑100米|0%|开跑|0|0|1|");

    BackAndWait();
    EXPECT_EQ(ScreenText(), "开始|");
    BackAndWait();
    EXPECT_EQ(ScreenText(), "开始|离开游戏|确定要离开吗？\n你的进度已经保存。|再玩一会儿|离开|");
    BackAndWait();
    EXPECT_EQ(ScreenText(), "开始|");

    BackAndWait();
    Tap("confirm");
    EXPECT_TRUE(GameEngine().IsQuitting());
}

TEST_F(FirstPages, TheExitDialogWarnsOfAFailedSave) {
    const BlockedSave fullDisk;
    PQPropertyStore::Save();
    EXPECT_FALSE(TakeErrors().empty());
    BackAndWait();
    EXPECT_TRUE(Shows("离开游戏|可以继续玩，但新进度可能丢失。")) << ScreenText();
}

TEST_F(FirstPages, TheNetworkDialogReturnsUntilThereIsAConnection) {
    const std::string question = "开始|没有网络|现在连不上服务器。\n请检查网络，稍后再试。|退出|再试一次|";
    Device::SetReachability(Device::Network::None);
    RunUntil([] { return !DialogSystem::Instance()->Empty(); });
    WaitForPages();
    EXPECT_EQ(ScreenText(), question);
    TapAndWait("close");
    RunFor(1.5); // the game checks the network again
    EXPECT_EQ(ScreenText(), question);
    Device::SetReachability(Device::Network::Local);
    BackAndWait();
    EXPECT_EQ(ScreenText(), "开始|");
}

TEST_F(FirstPages, ATouchAnywhereLeavesTheSplash) {
    TapAndWait("eyes");
    EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::landing);
}

TEST_F(FirstPages, TappingARunnerSelectsItsSlotForTheTeamBuilder) {
    TapAndWait("start");
    using enum CharacterSelectPage::SelectMode;
    for (const auto& [slot, mode] :
         {std::pair("left", CharacterLeft), {"right", CharacterRight}, {"centre", CharacterCentre}}) {
        TapAndWait(slot);
        EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::characterselect);
        EXPECT_EQ(CharacterSelectPage::ScreenSelectMode(), mode);
        BackAndWait();
    }
}

TEST_F(FirstPages, TwoFingersOpenOnlyOnePage) {
    TapAndWait("start");
    RunFor(0.5); // until the player has seen the buttons
    const std::vector<VisibleButton> buttons = VisibleButtons();
    for (const int finger : {0, 1}) {
        const std::string_view name = finger == 0 ? "settings" : "inbox";
        Input::Device().Press(finger, std::ranges::find(buttons, name, &VisibleButton::Name)->Center);
    }
    RunFrame();
    for (const int finger : {0, 1}) Input::Device().Lift(finger);
    WaitForPages();
    EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::settings);
    BackAndWait();
    EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::landing);
}

// The menu bar stays while the page below it changes.
TEST_F(FirstPages, OnlyASecondTapOnTheSameButtonOfTheMenuBarWasMeantForThePageBefore) {
    using enum MenuPageIdentifier;
    TapAndWait("start");
    const auto find = [](std::string_view name) {
        const std::vector<VisibleButton> buttons = VisibleButtons();
        return std::ranges::find(buttons, name, &VisibleButton::Name)->Center;
    };
    const struct {
        std::string_view First, Second;
        double Seconds; // between the two
        MenuPageIdentifier Page;
    } cases[] = {
        {"back", "back", 0.3, settings},        {"back", "back", 0.6, landing},
        {"back", "level", 0.3, progressLadder}, {"level", "level", 0.3, progressLadder},
        {"level", "level", 0.6, inbox},         {"level", "back", 0.3, inbox},
    };
    for (const auto& row : cases) {
        for (const auto page : {landing, settings, inbox}) {
            MenuSystem::Instance()->MoveToPage(page);
            WaitForPages();
        }
        RunFor(0.5);                               // until the player has seen the buttons
        const glm::vec2 second = find(row.Second); // the level's button grows on the ladder's page
        TapAt(find(row.First));
        RunFor(row.Seconds);
        TapAt(second);
        WaitForPages();
        EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), row.Page)
            << row.First << " and " << row.Second << " after " << row.Seconds << " s";
    }
}

TEST_F(FirstPages, TheMenuBarSwitchesBetweenTheInboxAndTheTickets) {
    TapAndWait("start");
    auto& bar = *MenuHud::Instance();
    bar.ShowTickets();
    EXPECT_TRUE(IsVisible("tickets") && !IsVisible("inbox"));
    bar.ShowInbox();
    EXPECT_TRUE(IsVisible("inbox") && !IsVisible("tickets"));
    bar.HideInbox();
    EXPECT_FALSE(IsVisible("inbox"));
}

TEST_F(FirstPages, TheMenuBarTakesADefaultPageForItsBackButton) {
    TapAndWait("start");
    auto& bar = *MenuHud::Instance();
    const auto& back = *bar.Owner().GetInSubtree<OpenPreviousMenuPage>();
    const MenuPageIdentifier earlier = back.GetDefaultPage();
    bar.PushPreviousMenuPage(MenuPageIdentifier::events);
    EXPECT_EQ(back.GetDefaultPage(), MenuPageIdentifier::events);
    bar.PopPreviousMenuPage();
    EXPECT_EQ(back.GetDefaultPage(), earlier);
}

TEST_F(FirstPages, TheAlternateStartButtonReplacesTheStandardOnes) {
    const std::string file = "scenes/pages/s_menu_landing.xml";
    std::string page = Files::ReadWhole(SOURCE_FOLDER "/data/" + file).value();
    ReplaceData(file, page.insert(page.find(" id=\"landing\""), " m_useAlternateStartButtons=\"true\""));
    TapAndWait("start");
    EXPECT_EQ(ScreenText(), "维可|信使|商店|设置|成就|排行榜|灯灵|活动|活动|4级解锁|旋风加成|跑任务|0|0|1|");
}

TEST_F(FirstPages, ADialogGrowsWithItsTextAndShowsOnlyItsEnabledButtons) {
    DialogGeneralInformation::DisplayProperties message;
    message.m_informationLabelID = LanguageStringIdentifier::LEGAL_DISCLOSURE_BODY_OVERAGE_ROW_GP;
    message.m_confirmationLabelID = LanguageStringIdentifier::LABEL_ARE_YOU_SURE;
    message.m_positiveButtonLabelID = LanguageStringIdentifier::ACTION_OK;
    message.m_negativeButtonEnabled = message.m_closeButtonEnabled = false;
    DialogGeneralInformationHelper::OpenDialogGeneralInformation(message, false);
    WaitForPages();
    const Object& page = DialogSystem::Instance()->CurrentPage()->Owner();
    const auto corners = [&](const char* name) {
        return page.FindDescendant(name)->Get<Rectangle>()->WorldCorners();
    };
    const auto top = [&](const char* name) { return corners(name)[1].y; };
    const auto bottom = [&](const char* name) { return corners(name)[0].y; };
    EXPECT_GT(bottom("paragraph"), top("confirmation"));
    EXPECT_GT(bottom("confirmation"), top("confirm"));
    EXPECT_GT(bottom("confirm"), bottom("panel"));
    EXPECT_FALSE(page.FindDescendant("heading")->IsActive());

    BackAndWait(); // presses the only button
    EXPECT_EQ(ScreenText(), "开始|");
}

TEST_F(FirstPages, TheAnimatedLandingPageAllocatesNothing) {
    Tap("start");
    EXPECT_EQ(CountAllocations(5), 0);
}

// The input comes faster than any page can fade.
TEST_F(FirstPages, RapidTapsAndBackKeysLeaveThePagesUsable) {
    // The logo, back, cancel and close. The splash takes a tap anywhere, but the landing page has its run
    // button where the splash has "start".
    const glm::vec2 places[] = {{360, 1080}, {54, 1224}, {220, 430}, {654, 900}};
    std::set<std::string> screens;
    SetFrameRate(25);
    for (int step = 0; step < 600; ++step) {
        if (Random::Range(0, 3) == 0)
            Back();
        else
            TapAt(places[Random::Range(0, 4)]);
        RunFor(Random::Range(0.0f, 0.1f));
        screens.insert(ScreenText());
    }
    for (const char* reached : {"开跑", "离开游戏"}) {
        const auto shows = [&](const std::string& screen) { return screen.find(reached) != screen.npos; };
        EXPECT_TRUE(std::ranges::any_of(screens, shows)) << reached;
    }
    WaitForPages();
    while (!DialogSystem::Instance()->Empty() || MenuSystem::Instance()->CanMoveBack()) BackAndWait();
    EXPECT_EQ(ScreenText(), "开始|");
    EXPECT_FALSE(OverlaySystem::Instance()->IsOpen(OverlayPageIdentifier::dialog_background));
    TapAndWait("start");
    EXPECT_TRUE(ScreenText().ends_with("|开跑|0|0|1|"));
}

TEST_F(FirstPages, TheShadeBehindADialogFadesOutWithIt) {
    BackAndWait();
    RunFor(0.2);
    const auto& shade = *Scenes::FindFirst<DialogShade>()->Get<CanvasGroup>();
    EXPECT_EQ(shade.alpha, 1);
    Back();
    while (const DialogPage* dialog = DialogSystem::Instance()->CurrentPage()) {
        EXPECT_EQ(shade.alpha, dialog->PageCanvasGroup()->alpha);
        RunFrame();
    }
    EXPECT_FALSE(OverlaySystem::Instance()->IsOpen(OverlayPageIdentifier::dialog_background));
}

TEST_F(FirstPages, ThePurchaseBlockerSwallowsTouches) {
    OverlaySystem::Instance()->ShowPage(OverlayPageIdentifier::purchase_blocker);
    WaitForPages();
    TapAndWait("start");
    EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::splash);
}

} // namespace
